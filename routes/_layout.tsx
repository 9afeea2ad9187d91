export { RootLayout as default } from '../src/frame/root/index.ts'
