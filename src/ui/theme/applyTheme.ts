import './theme.css'
import { darkColors, lightColors, type Theme, type ThemeColors } from './colors.ts'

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
  document.documentElement.classList.toggle('dark', theme === 'dark')
  document.documentElement.classList.toggle('light', theme === 'light')
}
