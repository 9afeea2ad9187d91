/*
 * The form for entering a phone number, which starts the phone sign-in it is given. Number, busy
 * flag and error live in that sign-in's store, so nothing typed is kept here.
 */
import type { FormEvent } from 'react'
import { useStore } from 'zustand'

import { useTranslation } from '../../../i18n/index.ts'
import { Button, TextField } from '../../../ui/index.ts'
import type { PhoneSignIn } from '../../phone/phoneSignIn.ts'
import css from './PhoneAuthPanel.module.css'

/**
 * Counts characters after trimming, not digits: "+49 1234" has eight with its plus and space, and
 * passes.
 */
const SHORTEST = 8

export function NumberStep({ signIn, link }: { signIn: PhoneSignIn; link: boolean }) {
  const { t } = useTranslation()
  const { phone, isBusy, error } = useStore(signIn.store)
  const canStart = phone.trim().length >= SHORTEST

  function submit(event: FormEvent) {
    // Without this the browser would send the form itself and reload the page.
    event.preventDefault()
    if (canStart) void signIn.start()
  }

  return (
    <form className={css.panel} onSubmit={submit}>
      <p className={css.hint}>{t(link ? 'phoneAuth.linkHint' : 'phoneAuth.oldAccount')}</p>
      <TextField
        autoFocus
        label={t('phoneAuth.phone')}
        value={phone}
        onChangeText={signIn.typePhone}
        error={error}
        placeholder={t('phoneAuth.phone')}
        type="tel"
        autoComplete="tel"
        maxLength={40}
        readOnly={isBusy}
      />
      <p className={css.hint}>{t('phoneAuth.beforeStartDesktop')}</p>
      <p className={css.hint}>{t('phoneAuth.cost')}</p>
      <Button type="submit" busy={isBusy} disabled={!canStart}>
        {t('phoneAuth.start')}
      </Button>
    </form>
  )
}
