export { ChannelLinkScreen as default } from '../../src/cloud/landing/CloudDestination.tsx'
