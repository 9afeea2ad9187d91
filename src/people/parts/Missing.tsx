import { useMessengerState } from '../../messaging/index.ts'
import { Button, Icon, Spinner, type IconDrawing } from '../../ui/index.ts'
import css from './Missing.module.css'

type Props = { icon: IconDrawing; text: string; wayOut: string; onLeave: () => void }

/** In place of a screen whose person or group isn't in the list of chats: not yet, or not any more. */
export function Missing({ icon, text, wayOut, onLeave }: Props) {
  const loading = useMessengerState((state) => state.loading)
  return (
    <div className={css.missing}>
      {loading ? (
        <Spinner size={24} />
      ) : (
        <>
          <Icon icon={icon} size={44} />
          <p>{text}</p>
          <Button look="plain" onPress={onLeave}>
            {wayOut}
          </Button>
        </>
      )}
    </div>
  )
}
