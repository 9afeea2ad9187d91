export { CloudChatScreen as default } from '../../../src/cloud/chat/CloudChatScreen.tsx'
