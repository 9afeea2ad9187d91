export { type AiRoomSurroundings, type OpenAiRoom, openAiRoom } from './openAiRoom.ts'
export { AgentName } from './AgentName.tsx'
export { RoomStatus } from './RoomStatus.tsx'
export { RoomCards } from './RoomCards.tsx'
