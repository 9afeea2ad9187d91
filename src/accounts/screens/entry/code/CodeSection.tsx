/*
 * Takes a code that another computer shows and waits for that computer to agree. The entry object,
 * made once, holds the code, the claim and the error. Submitting claims the code; the claim starts
 * an effect that polls for the answer, and the store's changes turn the same form from a field
 * into a waiting text, or back into a field with an error.
 */
import { useEffect, useRef, useState, type FormEvent } from 'react'
import { useStore } from 'zustand'

import { useTranslation } from '../../../../i18n/index.ts'
import { Button, ErrorLine, Spinner } from '../../../../ui/index.ts'
import { useAccounts } from '../../../AuthProvider.tsx'
import css from './CodeSection.module.css'
import { createCodeEntry } from './codeEntry.ts'
import { isCompleteLinkCode } from '../../../devices/index.ts'

/** The way in for whoever is signed in on another computer. `isPaused` while they try one of the other ways. */
export function CodeSection({ isPaused }: { isPaused: boolean }) {
  const { t } = useTranslation()
  const { links } = useAccounts()
  const [entry] = useState(() => createCodeEntry({ links }))
  const { isOpen, code, isWaiting, claim, error } = useStore(entry.store)

  // A failure clears the claim, and the cleanup then ends the polling. A pause ends it too but
  // leaves the claim in the store, so polling resumes with the same one; a code counts once and
  // could not be claimed again.
  useEffect(() => (claim && !isPaused ? entry.follow(claim) : undefined), [entry, claim, isPaused])

  // The card grows downwards, beyond a low window.
  const section = useRef<HTMLElement>(null)
  // Runs on `error` as well, because an error line makes the section taller. 'nearest' scrolls no
  // further than needed, and not at all when the section is already in view.
  useEffect(() => {
    if (isOpen) section.current!.scrollIntoView({ block: 'nearest' })
  }, [isOpen, error])

  function connect(event: FormEvent) {
    event.preventDefault()
    void entry.connect()
  }

  // Waiting without a claim is the time in which the code is being sent: the field is read-only
  // and the button busy. With a claim the field is gone and the button carries the waiting text.
  return (
    <section ref={section} className={css.section}>
      <p className={css.or}>{t('deviceLink.or')}</p>
      {isOpen ? (
        <form onSubmit={connect}>
          <h3>{t('phoneAuth.deviceCodeTitle')}</h3>
          <p className={css.hint} aria-live="polite">
            {claim
              ? t('deviceLink.waitingApproval', { handle: claim.ownerHandle })
              : t('phoneAuth.deviceCodeHint')}
          </p>
          <div className={claim ? undefined : css.fields}>
            {!claim && (
              <input
                autoFocus
                aria-label={t('phoneAuth.deviceCodeTitle')}
                aria-invalid={error ? true : undefined}
                value={code}
                onChange={({ target }) => entry.type(target.value)}
                placeholder="ABCD EFGH 1234"
                readOnly={isWaiting}
                autoComplete="one-time-code"
                autoCapitalize="characters"
                autoCorrect="off"
                spellCheck={false}
              />
            )}
            <Button
              type="submit"
              busy={isWaiting && !claim} // a longer label would cut the code off
              disabled={isWaiting || !isCompleteLinkCode(code)}
              className={css.connect}
            >
              {claim && <Spinner />}
              {t(claim ? 'deviceLink.waitingPhone' : 'deviceLink.connect')}
            </Button>
          </div>
          {error && <ErrorLine>{error}</ErrorLine>}
        </form>
      ) : (
        <Button look="muted" disabled={isPaused} className={css.connect} onPress={entry.open}>
          {t('phoneAuth.connectedDevice')}
        </Button>
      )}
    </section>
  )
}
