export { CreateAiRoomScreen as default } from '../../src/ai/rooms/wizard/CreateAiRoomScreen.tsx'
