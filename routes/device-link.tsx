export { DeviceLinkScreen as default } from '../src/accounts/screens/devices/DeviceLinkScreen.tsx'
