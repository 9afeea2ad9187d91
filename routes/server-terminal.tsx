export { ServerTerminalScreen as default } from '../src/ai/servers/ServerTerminalScreen.tsx'
