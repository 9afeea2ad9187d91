export { ConnectionSetupScreen as default } from '../../../../src/ai/projects/connections/setup/ConnectionSetupScreen.tsx'
