/*
 * Shows the cloud inbox with two buttons below it, and reports its own height whenever that
 * changes, so that the placeholder shown before it loads can take up the same room.
 */
import { useEffect, useRef } from 'react'
import { CloudInbox } from '../../../cloud/inbox/CloudInbox.tsx'
import { CloudButton } from '../../../cloud/kit/CloudButton.tsx'
import { useRouter } from '../../../page/navigation/index.ts'
import css from './CloudShortcuts.module.css'
import { rememberShortcutsHeight } from './shortcutsHeight.ts'

/** Above the chats of a wide window: one's bots and channels, and the ways to new ones. */
export function CloudShortcuts() {
  const router = useRouter()
  const section = useRef<HTMLElement>(null)
  useEffect(() => {
    // The observer also calls back once when observing starts, so the first height is recorded
    // without a resize. `offsetHeight` counts padding and borders, which the observed content box
    // leaves out.
    const resizing = new ResizeObserver(([{ target }]) =>
      rememberShortcutsHeight((target as HTMLElement).offsetHeight),
    )
    resizing.observe(section.current!)
    return () => resizing.disconnect()
  }, [])

  return (
    <section ref={section} className={css.shortcuts}>
      <CloudInbox />
      <div className={css.buttons}>
        <CloudButton secondary title="Создать бота" onPress={() => router.push('/bots')} />
        <CloudButton secondary title="Создать канал" onPress={() => router.push('/channels/new')} />
      </div>
    </section>
  )
}
