import { lazy } from 'react'

/** Takes the place of the chat while the dock stands on the profile; until it is loaded, the chat stays. */
export const ProfilePanel = lazy(async () => ({
  default: (await import('../../accounts/screens/settings/SettingsTabScreen.tsx')).SettingsTabScreen,
}))
