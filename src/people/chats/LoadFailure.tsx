import { useMessenger, useMessengerState } from '../../messaging/index.ts'
import { HapticPressable } from '../../ui/index.ts'
import css from './LoadFailure.module.css'

/** Says that the chats on display may be old, or that there may be some although none is; a press tries again. */
export function LoadFailure() {
  const { refresh } = useMessenger()
  const error = useMessengerState((state) => state.error)
  return (
    error && (
      <HapticPressable className={css.failure} onPress={() => void refresh()}>
        <b>Не удалось обновить чаты</b>
        <span>{error} · Нажмите, чтобы повторить</span>
      </HapticPressable>
    )
  )
}
