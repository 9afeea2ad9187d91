import { desktopOutline } from 'ionicons/icons'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'

import { useTranslation } from '../../../i18n/index.ts'
import { Button, ErrorLine, Icon, Modal, Spinner } from '../../../ui/index.ts'
import { useAccounts } from '../../AuthProvider.tsx'
import type { PendingPhoneDeviceLogin } from '../../phone/index.ts'
import { createPhoneLogins, type PhoneLogins } from '../../phone/phoneLogins.ts'
import { compareCode } from './compareCode.ts'
import css from './PhoneLoginApproval.module.css'

/** It comes up by itself, while people type and click: what they were just about to do must not answer it. */
const HANDS_OFF_MS = 1_000

/** Asks on every page whether it is oneself who signs in elsewhere with the profile's number. */
export function PhoneLoginApproval({ userId }: { userId: string }) {
  const { t } = useTranslation()
  const accounts = useAccounts()
  const [logins] = useState(() => createPhoneLogins({ accounts, userId }))
  useEffect(() => logins.follow(), [logins])
  const { login } = useStore(logins.store)
  // What it says stays while it fades out.
  const [shown, setShown] = useState(login)
  if (login && login !== shown) setShown(login)
  const [isReady, setIsReady] = useState(false)
  const requestId = login?.requestId
  useEffect(() => {
    if (!requestId) return undefined
    const timer = setTimeout(() => setIsReady(true), HANDS_OFF_MS)
    return () => {
      clearTimeout(timer)
      setIsReady(false)
    }
  }, [requestId])

  return (
    <Modal
      visible={!!login}
      role="alertdialog"
      label={t('phoneAuth.approvalTitle')}
      onRequestClose={() => isReady && void logins.reject()}
    >
      {shown && <Question login={shown} logins={logins} isReady={isReady} />}
    </Modal>
  )
}

type QuestionProps = { login: PendingPhoneDeviceLogin; logins: PhoneLogins; isReady: boolean }

function Question({ login: { requestId, deviceName }, logins, isReady }: QuestionProps) {
  const { t } = useTranslation()
  const { isBusy, error } = useStore(logins.store)
  return (
    <div className={css.ground}>
      {/* The focus stands on no button: to allow by keyboard, one has to go there on purpose. */}
      <section className={css.card} data-autofocus tabIndex={-1}>
        <span className={css.tile}>
          <Icon icon={desktopOutline} size={28} />
        </span>
        <h2 className={css.title}>{t('phoneAuth.approvalTitle')}</h2>
        <p className={css.message}>
          {t('phoneAuth.approvalHint', { device: deviceName, code: compareCode(requestId) })}
        </p>
        {error && <ErrorLine>{error}</ErrorLine>}
        <div className={css.buttons}>
          {isBusy ? (
            <span className={css.ring}>
              <Spinner size={28} />
            </span>
          ) : (
            <>
              <Button
                look="muted"
                className={css.reject}
                disabled={!isReady}
                onPress={() => void logins.reject()}
              >
                {t('phoneAuth.reject')}
              </Button>
              <Button disabled={!isReady} onPress={() => void logins.allow()}>
                {t('phoneAuth.approve')}
              </Button>
            </>
          )}
        </div>
      </section>
    </div>
  )
}
