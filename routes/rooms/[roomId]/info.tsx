export { RoomInfoScreen as default } from '../../../src/ai/rooms/info/RoomInfoScreen.tsx'
