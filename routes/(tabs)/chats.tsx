export { ChatsTab as default } from '../../src/frame/workspace/ChatsTab.tsx'
