export { RootLayout, type Services } from './RootLayout.tsx'
