export { BotMasterScreen as default } from '../../src/cloud/bots/BotMasterScreen.tsx'
