export { SettingsTabScreen as default } from '../../src/accounts/screens/settings/SettingsTabScreen.tsx'
