export { ChatScreen as default } from '../../../src/chat/index.ts'
