/*
 * Draws the screen that shows a link code, asks whether the computer that typed it may come in,
 * and then reports the result. One linking object per signed-in user holds the state; the parts
 * read its store and call back into it, so none keeps a copy of its own. Polling runs while the
 * effect in `Linked` is in force, and leaving takes back a code that nobody was let in with. Once
 * `transfer` is set, the code gives way to the confirmation.
 */
import {
  alertCircle,
  checkmark,
  checkmarkCircle,
  copyOutline,
  lockClosedOutline,
  shieldCheckmarkOutline,
} from 'ionicons/icons'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'

import { useTranslation } from '../../../i18n/index.ts'
import { Page } from '../../../page/layout/Page.tsx'
import { useLeaveGuard, useRouter } from '../../../page/navigation/index.ts'
import { Button, HapticPressable, Icon, Spinner, useAppAlert, useCopy } from '../../../ui/index.ts'
import { useAccounts, useAuth } from '../../AuthProvider.tsx'
import { formatDeviceLinkCode, type DeviceLinkOffer } from '../../devices/index.ts'
import { ComputerList } from './ComputerList.tsx'
import css from './DeviceLinkScreen.module.css'
import { createLinking, isClaimed, type Linking } from './linking.ts'

/** Lets a further computer into the profile, and shows which ones are in. */
export function DeviceLinkScreen() {
  const { t } = useTranslation()
  const { user } = useAuth()
  // The key ties the linking object to one user: another id remounts `Linked`, whose state
  // initializer then builds a new object instead of going on with the former profile.
  return (
    <Page title={t('deviceLink.title')} scrollId="device-link-scroll">
      {user && <Linked key={user.id} userId={user.id} />}
    </Page>
  )
}

function Linked({ userId }: { userId: string }) {
  const { t } = useTranslation()
  const accounts = useAccounts()
  // Made in a state initializer, so that redraws keep the same object and with it the code on
  // offer.
  const [linking] = useState(() => createLinking({ accounts, userId }))
  const { transfer, computers } = useStore(linking.store)
  // `follow` starts both polls and returns the function that stops them, which serves as the
  // effect's cleanup. Only its first call asks for a code, so running the effect again goes on
  // with the offer already there.
  useEffect(() => linking.follow(), [linking])
  // Stopping the polls leaves the code valid; it is `leave` that cancels it, except while an
  // approval is running or has succeeded.
  useLeaveGuard(() => {
    linking.leave()
    return true
  })

  return (
    <>
      {transfer ? <Connected {...transfer} /> : <Code linking={linking} />}
      <Failure linking={linking} />
      {!transfer && computers.length > 0 && (
        <section className={css.linked}>
          <Icon icon={checkmarkCircle} />
          <div>
            <h2>{t('deviceLink.connectedTitle')}</h2>
            <p>{t('deviceLink.profileLinked')}</p>
          </div>
        </section>
      )}
      <ComputerList linking={linking} />
      <p className={css.security}>
        <Icon icon={shieldCheckmarkOutline} />
        {t('deviceLink.securityHint')}
      </p>
    </>
  )
}

function Connected({ transferred, total }: { transferred: number; total: number }) {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    <>
      <header className={css.heading}>
        <h2>{t('deviceLink.connectedTitle')}</h2>
        <p>{t('deviceLink.connectedHint', { transferred, total })}</p>
      </header>
      <Button onPress={router.back}>{t('deviceLink.done')}</Button>
    </>
  )
}

function Code({ linking }: { linking: Linking }) {
  const { t } = useTranslation()
  // Without an offer or an error the spinner shows; an open offer shows its card and the waiting
  // line; a claimed one shows the request with the button that approves it. An offer in state
  // 'claimed' that has no device name still counts as waiting. A cancelled one keeps its card,
  // switched off, with nothing below it.
  const { offer, isApproving, error } = useStore(linking.store)
  return (
    <>
      <header className={css.heading}>
        <h2>{t('deviceLink.phoneTitle')}</h2>
        <p>{t('deviceLink.phoneHint')}</p>
      </header>
      {offer && <CodeCard offer={offer} />}
      {!offer && !error && (
        <p className={css.preparing}>
          <Spinner size={36} />
        </p>
      )}
      {offer && offer.state !== 'cancelled' && !isClaimed(offer) && (
        <p className={css.waiting} role="status">
          <Spinner />
          {t('deviceLink.waitingComputer')}
        </p>
      )}
      {isClaimed(offer) && (
        <section className={css.request}>
          <h3>{t('deviceLink.requestLabel')}</h3>
          <p>
            <span className={css.tile}>
              <Icon icon={lockClosedOutline} size={18} />
            </span>
            {t('deviceLink.computerName')}
          </p>
          <Button busy={isApproving} onPress={() => void linking.approve()}>
            {t('deviceLink.allow')}
          </Button>
        </section>
      )}
    </>
  )
}

function CodeCard({ offer }: { offer: DeviceLinkOffer }) {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  const { isCopied, copy } = useCopy({
    onFailed: () => showAlert('Не удалось скопировать', 'Попробуйте ещё раз.'),
  })
  // The raw code is what gets copied; the grouping made by `formatDeviceLinkCode` is for display
  // alone.
  const code = offer.code ?? ''
  return (
    <HapticPressable
      className={isClaimed(offer) ? css.claimed : css.code}
      disabled={offer.state === 'cancelled'}
      onPress={() => void copy(code)}
    >
      <span className={css.label}>{t('deviceLink.codeLabel')}</span>
      <span className={css.digits}>{formatDeviceLinkCode(code)}</span>
      <span className={css.copy}>
        <Icon icon={isCopied ? checkmark : copyOutline} size={15} />
        {t(isCopied ? 'contactProfile.copied' : 'deviceLink.copy')}
      </span>
    </HapticPressable>
  )
}

function Failure({ linking }: { linking: Linking }) {
  const { t } = useTranslation()
  // The button asks for a new code. `offerCode` clears the offer and the error first, so this
  // section disappears and the spinner returns. After a transfer no code is needed any more, so an
  // error from a failed sign-out then stands without the button.
  const { error, transfer } = useStore(linking.store)
  if (!error) return null
  return (
    <section className={css.failure} role="alert">
      <p>
        <Icon icon={alertCircle} size={18} />
        {error}
      </p>
      {!transfer && (
        <Button look="muted" onPress={() => void linking.offerCode()}>
          {t('deviceLink.retry')}
        </Button>
      )}
    </section>
  )
}
