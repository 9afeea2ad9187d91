export { RoomModelScreen as default } from '../../../../src/ai/rooms/brain/RoomModelScreen.tsx'
