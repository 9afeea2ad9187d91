export { BotLinkScreen as default } from '../../src/cloud/landing/CloudDestination.tsx'
