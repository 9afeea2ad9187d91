/*
 * Lets a person edit the first and last name of the profile in a modal form. The fields start from
 * the signed-in user, and a submit sends both to updateProfileName. Success closes the dialog;
 * failure keeps it open with the typed text and an error line.
 */
import { useState, type FormEvent } from 'react'

import { useTranslation, type TextKey } from '../../../i18n/index.ts'
import { Button, ErrorLine, Modal, TextField } from '../../../ui/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import css from './NameDialog.module.css'

export function NameDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation()
  const { user, updateProfileName } = useAuth()
  // Read once, on mounting, so a later change of user does not overwrite the typing. Only null and
  // undefined fall through: without a first name the whole display name is offered, but an empty
  // first name stays empty.
  const [first, setFirst] = useState(user?.firstName ?? user?.displayName ?? '')
  const [last, setLast] = useState(user?.lastName ?? '')
  const [isBusy, setIsBusy] = useState(false)
  const [failure, setFailure] = useState<TextKey>()
  const field = { maxLength: 80, readOnly: isBusy, autoCapitalize: 'words', spellCheck: false }

  async function save(event: FormEvent) {
    event.preventDefault()
    // Stops a second submit during a save, and a first name of nothing but spaces. The last name
    // may be empty. Trimming serves this test alone; the strings are passed on as typed.
    if (isBusy || !first.trim()) return
    setIsBusy(true)
    setFailure(undefined)
    try {
      await updateProfileName(first, last)
      onClose()
    } catch (error) {
      // This one message means that the name itself was refused, so the text explains the rule;
      // other failures get the general one.
      const isInvalid = error instanceof Error && error.message === 'invalid_name'
      setFailure(isInvalid ? 'entry.realNameHelper' : 'entry.nameSaveError')
      // Needed only here, since on success ProfileCard unmounts the dialog.
      setIsBusy(false)
    }
  }

  return (
    <Modal visible label={t('entry.editName')} onRequestClose={() => !isBusy && onClose()}>
      <div className={css.ground}>
        <form className={css.card} onSubmit={(event) => void save(event)}>
          <header>
            <h2>{t('entry.editName')}</h2>
            <p>{t('entry.editNameHint', { handle: user?.handle })}</p>
          </header>
          <TextField
            {...field}
            label={t('entry.name')}
            value={first}
            onChangeText={setFirst}
            data-autofocus
          />
          <TextField {...field} label={t('entry.lastName')} value={last} onChangeText={setLast} />
          {failure && <ErrorLine>{t(failure)}</ErrorLine>}
          <div className={css.buttons}>
            <Button look="muted" disabled={isBusy} onPress={onClose}>
              {t('common.cancel')}
            </Button>
            <Button type="submit" busy={isBusy} disabled={!first.trim()}>
              {t('common.save')}
            </Button>
          </div>
        </form>
      </div>
    </Modal>
  )
}
