/*
 * Draws one button for each entry of a fixed list and hands the pressed entry's id to `onSelect`.
 * It keeps no choice of its own: a press shows once the caller passes the new `active` back.
 */
import { chatbubble, chatbubbleOutline, people, peopleOutline, personCircleOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { HapticPressable, Icon } from '../../ui/index.ts'
import css from './DesktopSidebarNavigation.module.css'

/**
 * `DesktopPanel` is derived from these ids, which `as const` keeps as literals. `profile` has one
 * icon for both states, so there `aria-pressed` alone tells that it is chosen.
 */
const panels = [
  { id: 'chats', label: 'tabs.chats', icon: chatbubbleOutline, here: chatbubble },
  { id: 'people', label: 'tabs.people', icon: peopleOutline, here: people },
  { id: 'profile', label: 'tabs.profile', icon: personCircleOutline, here: personCircleOutline },
] as const

export type DesktopPanel = (typeof panels)[number]['id']

type Props = { active: DesktopPanel; onSelect: (panel: DesktopPanel) => void }

/** The dock at the foot of the sidebar. */
export function DesktopSidebarNavigation({ active, onSelect }: Props) {
  const { t } = useTranslation()
  return (
    <nav className={css.dock} data-testid="desktop-sidebar-dock">
      {panels.map(({ id, label, icon, here }) => (
        <HapticPressable
          key={id}
          aria-pressed={id === active}
          className={css.panel}
          onPress={() => onSelect(id)}
        >
          <Icon icon={id === active ? here : icon} size={19} />
          {t(label)}
        </HapticPressable>
      ))}
    </nav>
  )
}
