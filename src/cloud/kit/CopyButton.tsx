/*
 * Copies `text` on a press and swaps the title for as long as `useCopy` reports success; a failure
 * opens an alert and leaves the title as it was.
 */
import { useAppAlert, useCopy } from '../../ui/index.ts'
import { CloudButton } from './CloudButton.tsx'

type Props = { title: string; text: string; secondary?: boolean }

/** Says for a moment that it has copied. */
export function CopyButton({ title, text, secondary = false }: Props) {
  const { showAlert } = useAppAlert()
  const { isCopied, copy } = useCopy({ onFailed: () => showAlert('Не удалось скопировать') })
  return (
    <CloudButton
      secondary={secondary}
      title={isCopied ? 'Скопировано' : title}
      onPress={() => void copy(text)}
    />
  )
}
