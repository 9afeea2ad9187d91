import { lazy } from 'react'
import { DesktopWorkspaceNavigation } from './navigation/DesktopWorkspaceNavigation.tsx'

const DesktopPeoplePanel = lazy(async () => ({
  default: (await import('../../people/search/DesktopPeoplePanel.tsx')).DesktopPeoplePanel,
}))

/** Takes the place of the list while the dock stands on the people; until it is loaded, the list stays. */
export const PeoplePanel = ({ onOpen }: { onOpen: (conversationId: string) => void }) => (
  <DesktopPeoplePanel onOpen={onOpen} afterSearch={<DesktopWorkspaceNavigation sidebar />} />
)
