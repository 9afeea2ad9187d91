/*
 * Hands one preferences object down through context and mirrors its theme and language onto the
 * document. The object stays the same while its store changes, so components learn of new values
 * through their store subscriptions, not through the context.
 */
import { createContext, useContext, useLayoutEffect, useMemo, type ReactNode } from 'react'
import { useStore } from 'zustand'
import { applyTheme } from '../../ui/theme/applyTheme.ts'
import { getThemeColors } from '../../ui/index.ts'
import type { Preferences } from './preferences.ts'

const PreferencesContext = createContext<Preferences | null>(null)

export function PreferencesProvider({
  preferences,
  children,
}: {
  preferences: Preferences
  children: ReactNode
}) {
  // Picking single fields keeps the provider from rendering again when only link previews or
  // readiness change.
  const theme = useStore(preferences.store, (state) => state.theme)
  const language = useStore(preferences.store, (state) => state.language)
  useLayoutEffect(() => applyTheme(theme), [theme])
  useLayoutEffect(() => {
    document.documentElement.lang = language // for spelling, hyphens and screen readers
  }, [language])
  return <PreferencesContext value={preferences}>{children}</PreferencesContext>
}

export function usePreferences() {
  const preferences = useContext(PreferencesContext)
  if (!preferences) throw new Error('usePreferences must be used inside PreferencesProvider')
  const state = useStore(preferences.store)
  const { setTheme, setLanguage, setLinkPreviews } = preferences
  // Gives the same object until the state changes, so it can serve as a dependency of effects.
  return useMemo(
    () => ({ ...state, colors: getThemeColors(state.theme), setTheme, setLanguage, setLinkPreviews }),
    [state, setTheme, setLanguage, setLinkPreviews],
  )
}
