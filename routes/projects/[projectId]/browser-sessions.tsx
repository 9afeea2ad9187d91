export { BrowserSessionsScreen as default } from '../../../src/ai/projects/browser/BrowserSessionsScreen.tsx'
