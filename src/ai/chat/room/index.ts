export { type AiRoomSurroundings, type OpenAiRoom, openAiRoom } from './openAiRoom.ts'
export { withRoomData } from './data.ts'
export { RoomCards } from './RoomCards.tsx'
