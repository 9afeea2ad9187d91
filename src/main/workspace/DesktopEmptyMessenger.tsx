/*
 * Draws the wide window when there is no chat to stand in it. `panel` decides both halves: the
 * people take over the sidebar, and the profile takes over the room beside it. Everything else is
 * a sidebar with the ways to a first chat, and an invitation to choose one.
 */
import { chatbubblesOutline, personAddOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import type { DesktopPanel } from '../../page/layout/DesktopSidebarNavigation.tsx'
import { Sidebar, SidebarHeading } from '../../page/layout/Sidebar.tsx'
import { useRouter } from '../../page/navigation/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { CreateButton } from '../../people/chats/CreateButton.tsx'
import { LoadFailure } from '../../people/chats/LoadFailure.tsx'
import { ChatWallpaper } from '../../ui/brand/ChatWallpaper.tsx'
import { Button, Icon } from '../../ui/index.ts'
import css from './DesktopEmptyMessenger.module.css'
import { DesktopWorkspaceNavigation } from './navigation/DesktopWorkspaceNavigation.tsx'
import { PeoplePanel } from './PeoplePanel.tsx'
import { ProfilePanel } from './ProfilePanel.tsx'
import { useShowPanel } from './useShowPanel.ts'

/**
 * `groups` changes only the heading of the sidebar. `loading` keeps the window from claiming that
 * there are no chats before that is known.
 */
type Props = { panel: DesktopPanel; loading: boolean; groups?: boolean }

/** A wide window with no chat to open. */
export function DesktopEmptyMessenger({ panel, loading, groups = false }: Props) {
  const { t } = useTranslation()
  const { theme } = usePreferences()
  const router = useRouter()
  // Shared by the dock and the button in the room, so both open a panel in the same way.
  const show = useShowPanel()

  // The wallpaper goes away for the profile. The button to the people is left out where they are
  // already open, and during loading, when chats may still turn up. Opening a person's chat resets
  // the filter to `all` and the panel to `chats`, so that the list beside it isn't narrowed by an
  // earlier filter.
  return (
    <div className={css.window}>
      {panel !== 'profile' && <ChatWallpaper dark={theme === 'dark'} desktopTint />}
      <Sidebar panel={panel} onPanelChange={show}>
        {panel === 'people' ? (
          <PeoplePanel onOpen={(id) => router.replace('/chat/[id]', { id, filter: 'all', panel: 'chats' })} />
        ) : (
          <>
            <SidebarHeading title={groups ? t('aiPlatform.chatFilters.groups') : t('tabs.chats')}>
              <CreateButton cloud />
            </SidebarHeading>
            <DesktopWorkspaceNavigation sidebar />
            <LoadFailure />
            <p className={css.none}>{loading ? 'Загружаем чаты…' : t('chats.empty')}</p>
          </>
        )}
      </Sidebar>
      {panel === 'profile' ? (
        <section className={css.profile} data-testid="desktop-profile-pane">
          <ProfilePanel />
        </section>
      ) : (
        <section className={css.room}>
          <div className={css.choose}>
            <Icon icon={chatbubblesOutline} size={44} />
            <p>Выберите чат или найдите собеседника</p>
            {panel !== 'people' && !loading && (
              <Button icon={personAddOutline} onPress={() => show('people')}>
                {t('contacts.title')}
              </Button>
            )}
          </div>
        </section>
      )}
    </div>
  )
}
