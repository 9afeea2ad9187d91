export { createPreferences, type Preferences, type PreferencesState } from './preferences.ts'
export { PreferencesProvider, usePreferences } from './PreferencesProvider.tsx'
