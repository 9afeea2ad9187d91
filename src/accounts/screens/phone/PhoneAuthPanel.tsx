/*
 * Leads through signing in by phone, or linking a number, by showing the step that the sign-in's
 * store calls for. Without a ticket it asks for the number, with one it shows what to text, and
 * once a completion is there too it turns to recovery. The steps share one sign-in object and
 * change its state, which brings up the next step here.
 */
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { checkmarkCircle } from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { appState } from '../../../page/appState.ts'
import { ErrorLine, Icon, Spinner } from '../../../ui/index.ts'
import { useAccounts, useAuth } from '../../AuthProvider.tsx'
import { createPhoneSignIn } from '../../phone/phoneSignIn.ts'
import { NumberStep } from './NumberStep.tsx'
import css from './PhoneAuthPanel.module.css'
import { RecoveryStep } from './RecoveryStep.tsx'
import { TextStep } from './TextStep.tsx'

/** Signs in by phone; with `link`, gives the signed-in profile a number. */
export function PhoneAuthPanel({ link = false }: { link?: boolean }) {
  const { t } = useTranslation()
  const accounts = useAccounts()
  const { user } = useAuth()
  // Made once per mount, so a later change of `link` or user doesn't reach it; a parent that
  // switches users has to remount the panel.
  const [signIn] = useState(() =>
    createPhoneSignIn({ accounts, appState, linkUser: link ? user?.id : undefined }),
  )
  useEffect(() => signIn.follow(), [signIn])
  const { isEnabled, isLinked, ticket, completion, error } = useStore(signIn.store)

  // Undefined means not known yet, unlike false, which means unavailable.
  if (isEnabled === undefined)
    return (
      <p className={css.loading}>
        <Spinner size={28} />
      </p>
    )
  const phone = link ? user?.phone : undefined
  // Comes before the check for availability, so a number already linked shows even where phone
  // sign-in is off.
  if (isLinked || phone)
    return (
      <p className={css.linked} role="status">
        <Icon icon={checkmarkCircle} />
        {t('phoneAuth.linked')}: {phone ?? ticket?.phone}
      </p>
    )
  if (!isEnabled) return <p className={css.hint}>{t('phoneAuth.unavailable')}</p>

  return (
    <div className={css.panel}>
      {completion && ticket ? (
        <RecoveryStep signIn={signIn} ticket={ticket} />
      ) : ticket ? (
        <TextStep signIn={signIn} ticket={ticket} />
      ) : (
        <NumberStep signIn={signIn} link={link} />
      )}
      {error && ticket && <ErrorLine>{error}</ErrorLine>}
    </div>
  )
}
