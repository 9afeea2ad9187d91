import './theme.css'
import { darkColors, getThemeColors, lightColors, type Theme, type ThemeColors } from './colors.ts'

const variables = (colors: ThemeColors) =>
  Object.entries(colors)
    .map(([name, value]) => `--${name}: ${value};`)
    .join(' ')

// The classes also work on any element below the root: a viewer that is always dark carries `dark` itself.
function installColors() {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(`:root, .light { ${variables(lightColors)} } .dark { ${variables(darkColors)} }`)
  document.adoptedStyleSheets.push(sheet)
}

if (typeof document !== 'undefined') installColors()

export function applyTheme(theme: Theme) {
  const { classList } = document.documentElement
  const change = () => {
    classList.toggle('dark', theme === 'dark')
    classList.toggle('light', theme === 'light')
  }
  if (classList.contains('dark') === (theme === 'dark')) change()
  else withoutTransitions(change)
  const frame = document.querySelector('meta[name=theme-color]')
  frame?.setAttribute('content', getThemeColors(theme).background)
}

/** Buttons that faded from white to black would flash in the dark. */
function withoutTransitions(change: () => void) {
  const still = new CSSStyleSheet()
  still.replaceSync('*, *::before, *::after { transition: none !important }')
  document.adoptedStyleSheets.push(still)
  change()
  getComputedStyle(document.body).getPropertyValue('color') // the new colours count from here on
  document.adoptedStyleSheets = document.adoptedStyleSheets.filter((sheet) => sheet !== still)
}
