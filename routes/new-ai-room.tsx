export { NewAiRoomScreen as default } from '../src/ai/rooms/new/NewAiRoomScreen.tsx'
