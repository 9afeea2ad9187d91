export { ChatsTab as default } from '../../src/main/workspace/ChatsTab.tsx'
