export { RoomAgentsScreen as default } from '../../../src/ai/rooms/members/RoomMembersScreen.tsx'
