export { RoomProjectScreen as default } from '../../../src/ai/rooms/info/RoomProjectScreen.tsx'
