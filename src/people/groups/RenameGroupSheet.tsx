/*
 * Edits a group's title in a text sheet and saves it through the messenger. What is typed lives
 * here as a draft until close drops it; a failed save shows an alert and leaves both the draft and
 * the sheet as they were.
 */
import { useState } from 'react'
import { useMessenger, type Conversation } from '../../messaging/index.ts'
import { errorText } from '../../ui/errorText.ts'
import { hapticConfirm, useAppAlert } from '../../ui/index.ts'
import { TextEditorSheet } from '../../ui/sheets/index.ts'
import { wordsFor } from './words.ts'

type Props = { group: Conversation; visible: boolean; onClose: () => void }

export function RenameGroupSheet({ group, visible, onClose }: Props) {
  const { renameGroup } = useMessenger()
  const { showAlert } = useAppAlert()
  const [typed, setTyped] = useState<string>()
  const [isBusy, setIsBusy] = useState(false)
  const words = wordsFor(group)
  // undefined means nothing was typed yet, so the group's title shows; a field emptied by hand is
  // '' and stays empty, since ?? passes it on.
  const title = typed ?? group.title

  function close() {
    setTyped(undefined)
    onClose()
  }

  async function save() {
    setIsBusy(true)
    try {
      await renameGroup(group.id, title.trim())
      hapticConfirm()
      close()
    } catch (error) {
      showAlert('Название не сохранено', errorText(error, 'Проверьте соединение и повторите попытку'))
    }
    // Reached after success and failure alike, as the catch doesn't rethrow.
    setIsBusy(false)
  }

  return (
    <TextEditorSheet
      visible={visible}
      title={words.rename}
      description="Новое название шифруется на телефоне до сохранения."
      placeholder={words.name}
      submitLabel="Сохранить"
      busy={isBusy}
      maxLength={80}
      oneLine
      value={title}
      onChangeText={setTyped}
      onClose={close}
      onSubmit={() => void save()}
    />
  )
}
