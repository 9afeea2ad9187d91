/*
 * Draws the four-tab bar and switches tabs by replacing the current route. The path handed in by
 * the parent decides the icon variant, `aria-current` and the place of the pill, so the bar keeps
 * no selection of its own. Unread counts from the messenger state and the cloud chats are joined
 * into a single badge on the chats tab.
 */
import {
  call,
  callOutline,
  chatbubble,
  chatbubbleOutline,
  people,
  peopleOutline,
  personCircle,
  personCircleOutline,
} from 'ionicons/icons'
import { useCloud } from '../../cloud/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { useMessengerState } from '../../messaging/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { HapticPressable, Icon } from '../../ui/index.ts'
import css from './FloatingTabBar.module.css'
import { unreadBadge } from './unreadBadge.ts'

/**
 * The order here is also the order on screen, and the pill's offset is computed from the index, so
 * both follow when an entry moves.
 */
const tabs = [
  { path: '/contacts', label: 'navigation.contacts', icon: peopleOutline, here: people },
  { path: '/calls', label: 'navigation.calls', icon: callOutline, here: call },
  { path: '/chats', label: 'tabs.chats', icon: chatbubbleOutline, here: chatbubble },
  { path: '/settings', label: 'navigation.settings', icon: personCircleOutline, here: personCircle },
] as const

/** Takes the dock's place in a narrow window. */
export function FloatingTabBar({ path }: { path: string }) {
  const { t } = useTranslation()
  const router = useRouter()
  const { chats } = useCloud()
  // The selector returns the finished label, not a number: 60 unread here and 45 in the cloud give
  // '99+', and nothing unread gives undefined, which hides the badge.
  const unread = useMessengerState((state) => unreadBadge(state.conversations, chats))
  // A path that is no tab gives -1 and the pill is left out. For '/chats' the index is 2, so the
  // pill shifts by 200% of its own width.
  const current = tabs.findIndex((tab) => tab.path === path)

  return (
    <nav className={css.bar}>
      {current >= 0 && <span className={css.pill} style={{ translate: `${current * 100}%` }} />}
      {tabs.map((tab) => (
        <HapticPressable
          key={tab.path}
          className={css.tab}
          aria-current={tab.path === path ? 'page' : undefined}
          onPress={() => router.replace(tab.path)}
        >
          <span className={css.icon}>
            <Icon icon={tab.path === path ? tab.here : tab.icon} size={23} />
            {tab.path === '/chats' && unread && <span className={css.badge}>{unread}</span>}
          </span>
          {t(tab.label)}
        </HapticPressable>
      ))}
    </nav>
  )
}
