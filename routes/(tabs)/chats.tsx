export { ChatsTab as default } from '../../src/people/chats/ChatsTab.tsx'
