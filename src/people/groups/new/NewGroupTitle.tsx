/*
 * Edits the photo and the title of a group that is yet to be created. Both values belong to the
 * parent and go back through the callbacks; the one thing kept here is whether a photo is being
 * picked. Without a photo the button opens the picker at once, with one it first asks whether to
 * change or remove it.
 */
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import type { GroupPhoto } from '../../../messaging/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { TextField, useAppAlert } from '../../../ui/index.ts'
import { PhotoButton, pickAvatarImage } from '../../../ui/photo/index.ts'
import css from './NewGroupTitle.module.css'

type Props = {
  title: string
  onChangeTitle: (title: string) => void
  photo: GroupPhoto | undefined
  onChangePhoto: (photo: GroupPhoto | undefined) => void
  disabled: boolean
}

export function NewGroupTitle({ title, onChangeTitle, photo, onChangePhoto, disabled }: Props) {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  const [isPicking, setIsPicking] = useState(false)

  async function pick() {
    setIsPicking(true)
    try {
      const picked = await pickAvatarImage()
      // Nothing picked leaves the photo as it was.
      if (picked) onChangePhoto(picked)
    } catch (error) {
      showAlert(t('photos.uploadFailedTitle'), errorText(error, t('photos.saveFailed')))
    }
    // Runs after a failure too, since the catch ends in an alert; otherwise the photo button would
    // stay disabled.
    setIsPicking(false)
  }

  const ask = () =>
    showAlert(
      t('photos.groupTitle'),
      undefined,
      [
        { text: t('photos.change'), onPress: () => void pick() },
        { text: t('photos.remove'), style: 'destructive', onPress: () => onChangePhoto(undefined) },
        { text: t('common.cancel'), style: 'cancel' },
      ],
      { tone: 'info' },
    )

  return (
    <div className={css.head}>
      <PhotoButton
        name={t('photos.groupTitle')}
        busy={isPicking}
        disabled={isPicking || disabled}
        onPress={photo ? ask : () => void pick()}
        label={title.trim() || '?'}
        uri={photo?.uri}
        size={66}
      />
      <TextField
        autoFocus
        label="НАЗВАНИЕ"
        placeholder="Например, Наша команда"
        maxLength={80}
        className={css.title}
        value={title}
        onChangeText={onChangeTitle}
      />
    </div>
  )
}
