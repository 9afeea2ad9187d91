export { RoomBrainScreen as default } from '../../../src/ai/rooms/brain/RoomBrainScreen.tsx'
