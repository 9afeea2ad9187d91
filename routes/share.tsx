export { ShareScreen as default } from '../src/share/index.ts'
