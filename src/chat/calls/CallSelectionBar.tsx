/*
 * Shows how many calls are selected, and lets the user drop the selection or ask for the calls to
 * be deleted. Asking merely stages the ids in the state of the calls; DeleteCallsSheet opens on
 * them and has the deletion done.
 */
import { close, trashOutline } from 'ionicons/icons'

import { useTranslation } from '../../i18n/index.ts'
import { IconButton, Spinner } from '../../ui/index.ts'
import css from '../header/ChatHeader.module.css'
import { callIdOf } from '../timeline/rows/calls.ts'
import { useChat, useSlice } from '../useChat.ts'

export function CallSelectionBar() {
  const { t } = useTranslation()
  const { selection, calls } = useChat()
  const ids = useSlice(selection, (state) => state.ids)
  // While a deletion runs, a spinner stands in place of the delete button, so no second request
  // can begin here.
  const deleting = useSlice(calls, (state) => state.deleting)
  return (
    <header className={css.header}>
      <div className={css.wideBar}>
        <IconButton icon={close} label={t('callHistory.cancel')} onPress={selection.clear} />
        <div className={css.names}>
          <h2>{t('callHistory.selected', { count: ids.size })}</h2>
          <span>{t('callHistory.selectHint')}</span>
        </div>
        {deleting ? (
          <span className={css.busy}>
            <Spinner />
          </span>
        ) : (
          <IconButton
            icon={trashOutline}
            label={t('callHistory.delete')}
            className={css.delete}
            onPress={() => calls.askToDelete([...ids].map(callIdOf))}
          />
        )}
      </div>
    </header>
  )
}
