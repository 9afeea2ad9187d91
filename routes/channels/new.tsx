export { NewChannelScreen as default } from '../../src/cloud/channels/NewChannelScreen.tsx'
