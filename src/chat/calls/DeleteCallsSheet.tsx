/*
 * Asks for a yes or no before calls are deleted. It is open for as long as toDelete holds ids, so
 * it closes by a change of that state and keeps no flag of its own.
 */
import { useTranslation } from '../../i18n/index.ts'
import { ConfirmSheet } from '../../ui/sheets/index.ts'
import { useChat, useSlice } from '../useChat.ts'

export function DeleteCallsSheet() {
  const { t } = useTranslation()
  const { calls } = useChat()
  const { toDelete, deleting } = useSlice(calls, (state) => state)
  return (
    <ConfirmSheet
      visible={toDelete.length > 0}
      busy={deleting}
      title={t('callHistory.deleteTitle')}
      message={t('callHistory.deleteHint')}
      confirmLabel={t('callHistory.delete')}
      onClose={calls.keep}
      onConfirm={() => void calls.deleteAsked()}
    />
  )
}
