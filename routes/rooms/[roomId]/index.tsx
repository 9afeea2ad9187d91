export { RoomRedirect as default } from '../../../src/ai/rooms/info/RoomRedirect.tsx'
