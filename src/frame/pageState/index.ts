export { appState, type AppStateChange } from './appState.ts'
