/*
 * Shows the number, the recipient and the message to text, with buttons that copy the last two.
 * Until the store counts as confirmed, a spinner says that it is waiting; then a button appears
 * that completes the sign-in. The store is changed from outside this component, which just reads
 * it and calls `complete`.
 */
import { checkmark, checkmarkCircle, copyOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useStore } from 'zustand'

import { useTranslation, type TextKey } from '../../../i18n/index.ts'
import { Button, HapticPressable, Icon, Spinner } from '../../../ui/index.ts'
import type { PhoneAuthTicket } from '../../phone/index.ts'
import { isConfirmed, type PhoneSignIn } from '../../phone/phoneSignIn.ts'
import { ChangeNumber } from './ChangeNumber.tsx'
import css from './PhoneAuthPanel.module.css'

/** Says what to text, and where to. */
export function TextStep({ signIn, ticket }: { signIn: PhoneSignIn; ticket: PhoneAuthTicket }) {
  const { t } = useTranslation()
  // Takes the whole state, since `isConfirmed` judges from all of it.
  const state = useStore(signIn.store)
  const { phone, recipient, message } = ticket
  /** The last one stays marked: one looks from screen to phone and back. */
  const [copied, setCopied] = useState<string>()

  // Compares the copied text itself, so copying the message takes the mark off the recipient. The
  // mark is set after the clipboard has accepted the text, and a refused write leaves the old one.
  const copyButton = (text: string, label: TextKey) => (
    <HapticPressable
      className={css.link}
      onPress={() => void navigator.clipboard.writeText(text).then(() => setCopied(text))}
    >
      <Icon icon={copied === text ? checkmark : copyOutline} size={15} />
      {t(copied === text ? 'phoneAuth.copied' : label)}
    </HapticPressable>
  )

  // The instructions are one translated text with a step on each line. A leading number is cut
  // off, so "1. Open" becomes "Open", because the ordered list numbers its items itself. The line
  // also serves as the key, so no two steps may read the same.
  return (
    <div className={css.text}>
      <p className={css.number}>
        <small>{t('phoneAuth.phoneLabel')}</small>
        <span className={css.value}>{phone}</span>
      </p>
      <div className={css.copied}>
        <small>{t('phoneAuth.recipient')}</small>
        <span className={css.value}>{recipient}</span>
        {copyButton(recipient, 'phoneAuth.copyRecipient')}
      </div>
      <ol className={css.steps}>
        {t('phoneAuth.instructionsDesktop', { phone })
          .split('\n')
          .map((step) => (
            <li key={step}>{step.replace(/^\d+\.\s*/, '')}</li>
          ))}
      </ol>
      <p className={css.hint}>{t('phoneAuth.cost')}</p>
      <p className={css.hint}>{t('phoneAuth.codeHint')}</p>
      <div className={css.copied}>
        <span className={css.value}>{message}</span>
        {copyButton(message, 'phoneAuth.copy')}
      </div>
      {isConfirmed(state) ? (
        <>
          <p className={css.done} role="status">
            <Icon icon={checkmarkCircle} />
            {t('phoneAuth.verified')}
          </p>
          <Button busy={state.isBusy} onPress={() => void signIn.complete()}>
            {t('phoneAuth.finish')}
          </Button>
        </>
      ) : (
        <p className={css.status} role="status">
          <Spinner />
          {t('phoneAuth.waiting')}
        </p>
      )}
      <ChangeNumber signIn={signIn} />
    </div>
  )
}
