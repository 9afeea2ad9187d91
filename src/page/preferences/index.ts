export { createPreferences, type Preferences } from './preferences.ts'
export { PreferencesProvider, usePreferences } from './PreferencesProvider.tsx'
