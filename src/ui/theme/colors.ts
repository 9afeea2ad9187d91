// The colours that both themes agree on by name. CSS reads them as variables of the same names (`var(--primary)`).

export const lightColors = {
  background: '#FFFFFF',
  surface: '#FFFFFF',
  surfaceMuted: '#F1F3FF',
  chatBackground: '#ADC2A6',
  primary: '#4E5BFF',
  primaryDark: '#3947E8',
  primarySoft: '#ECEEFF',
  text: '#171A2B',
  textMuted: '#6F7487',
  line: '#E6E8F2',
  success: '#20A464',
  successSoft: '#EAF8F1',
  danger: '#E5484D',
  warning: '#D98B16',
  online: '#22B573',
  outgoing: '#E2E5FF',
  incoming: '#FFFFFF',
  overlay: 'rgba(10, 15, 25, 0.52)',
}

export type ThemeColors = typeof lightColors
export type Theme = 'light' | 'dark'

export const darkColors: ThemeColors = {
  background: '#000000',
  surface: '#0B0B0C',
  surfaceMuted: '#171719',
  chatBackground: '#070809',
  primary: '#4388FF',
  primaryDark: '#155ED4',
  primarySoft: '#17243A',
  text: '#F7F7F8',
  textMuted: '#989BA3',
  line: '#292A2E',
  success: '#35D08A',
  successSoft: '#102A20',
  danger: '#FF6B70',
  warning: '#F4B860',
  online: '#3DDC91',
  outgoing: '#365FB6',
  incoming: '#202C3B',
  overlay: 'rgba(0, 0, 0, 0.78)',
}

export const getThemeColors = (theme: string): ThemeColors => (theme === 'dark' ? darkColors : lightColors)

/** Discs behind initials: white letters are readable on each, in both themes. */
const discs = ['#5966DB', '#2A827E', '#AD6230', '#8558B8', '#3A78A8', '#B24E68', '#47824A']

/** The same person or group keeps the same colour on every screen. */
export function discColor(id: string): string {
  let sum = 0
  for (let at = 0; at < id.length; at++) sum = (sum * 31 + id.charCodeAt(at)) >>> 0
  return discs[sum % discs.length]
}
