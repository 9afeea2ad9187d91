export { RoomAutomationScreen as default } from '../../../src/ai/rooms/automation/RoomAutomationScreen.tsx'
