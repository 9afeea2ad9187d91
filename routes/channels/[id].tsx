export { ChannelManageScreen as default } from '../../src/cloud/channels/ChannelManageScreen.tsx'
