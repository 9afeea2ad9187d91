/*
 * Waits for approval from another device while offering the password as a second way in. Both ways
 * belong to the same sign-in: the code to compare comes from the ticket's id, and the password is
 * kept in the sign-in's store until `complete` sends it. A denial takes the place of both and
 * leaves changing the number as the way on.
 */
import { phonePortraitOutline } from 'ionicons/icons'
import type { FormEvent } from 'react'
import { useStore } from 'zustand'

import { useTranslation } from '../../../i18n/index.ts'
import { Button, ErrorLine, Icon } from '../../../ui/index.ts'
import type { PhoneAuthTicket } from '../../phone/index.ts'
import type { PhoneSignIn } from '../../phone/phoneSignIn.ts'
import { PasswordField } from '../parts/PasswordField.tsx'
import { ChangeNumber } from './ChangeNumber.tsx'
import { compareCode } from './compareCode.ts'
import css from './PhoneAuthPanel.module.css'

const SHORTEST_PASSWORD = 8

/** The number has a profile: its chats open from another device, or with the password. */
export function RecoveryStep({ signIn, ticket }: { signIn: PhoneSignIn; ticket: PhoneAuthTicket }) {
  const { t } = useTranslation()
  const { completion, password, isDenied, isBusy } = useStore(signIn.store)
  // Counts the raw length, spaces included: seven characters keep the button disabled, eight
  // enable it.
  const canOpen = password.length >= SHORTEST_PASSWORD

  function submit(event: FormEvent) {
    event.preventDefault()
    if (canOpen) void signIn.complete()
  }

  if (isDenied)
    return (
      <>
        <ErrorLine>{t('phoneAuth.denied')}</ErrorLine>
        <ChangeNumber signIn={signIn} />
      </>
    )
  // The code shows in either case; the password form joins it when the completion names `password`
  // as its recovery.
  return (
    <>
      <p className={css.compare} role="status">
        <Icon icon={phonePortraitOutline} />
        {t('phoneAuth.waitApproval', { code: compareCode(ticket.id) })}
      </p>
      {completion?.recovery === 'password' && (
        <form className={css.panel} onSubmit={submit}>
          <p className={css.hint}>{t('phoneAuth.recovery')}</p>
          <PasswordField autoFocus value={password} onChangeText={signIn.typePassword} readOnly={isBusy} />
          <Button type="submit" busy={isBusy} disabled={!canOpen}>
            {t('phoneAuth.finish')}
          </Button>
        </form>
      )}
      <ChangeNumber signIn={signIn} />
    </>
  )
}
