import { lazy, Suspense } from 'react'
import { DesktopWorkspaceNavigation } from './DesktopWorkspaceNavigation.tsx'

const DesktopPeoplePanel = lazy(async () => ({
  default: (await import('../../people/search/DesktopPeoplePanel.tsx')).DesktopPeoplePanel,
}))

/** Takes the place of the list while the dock stands on the people. */
export const PeoplePanel = ({ onOpen }: { onOpen: (conversationId: string) => void }) => (
  <Suspense>
    <DesktopPeoplePanel onOpen={onOpen} afterSearch={<DesktopWorkspaceNavigation sidebar />} />
  </Suspense>
)
