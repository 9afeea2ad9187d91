/*
 * Shows a spinner while the messenger loads; once that is over, it leads to the list of chats,
 * with a button for the same way.
 */
import { useLayoutEffect } from 'react'

import { useMessengerState } from '../messaging/index.ts'
import { useRouter } from '../page/navigation/index.ts'
import { Button, Spinner } from '../ui/index.ts'
import css from './ChatScreen.module.css'

/** Not loaded yet, or gone: then the way leads back to the others. */
export function UnknownChat() {
  const loading = useMessengerState((state) => state.loading)
  const router = useRouter()
  // If the chat turns up with the loading, `Room` no longer renders this and nobody is sent away.
  useLayoutEffect(() => {
    if (!loading) router.startOver('/chats')
  }, [loading, router])

  return (
    <div className={css.waiting}>
      {loading ? (
        <Spinner size={24} />
      ) : (
        <div>
          <h2>Чат не найден</h2>
          <Button look="plain" onPress={() => router.startOver('/chats')}>
            Вернуться к чатам
          </Button>
        </div>
      )}
    </div>
  )
}
