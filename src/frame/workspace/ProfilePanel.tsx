import { lazy, Suspense } from 'react'

const SettingsTabScreen = lazy(async () => ({
  default: (await import('../../accounts/screens/settings/SettingsTabScreen.tsx')).SettingsTabScreen,
}))

/** Takes the place of the chat while the dock stands on the profile. */
export const ProfilePanel = () => (
  <Suspense>
    <SettingsTabScreen />
  </Suspense>
)
