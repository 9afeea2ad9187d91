export { type AiRoomSurroundings, type OpenAiRoom, openAiRoom } from './openAiRoom.ts'
export { RoomCards } from './RoomCards.tsx'
