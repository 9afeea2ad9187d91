export { RoomMembersScreen as default } from '../../../src/ai/rooms/members/RoomMembersScreen.tsx'
