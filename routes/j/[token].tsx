export { ChannelInviteScreen as default } from '../../src/cloud/landing/ChannelInviteScreen.tsx'
