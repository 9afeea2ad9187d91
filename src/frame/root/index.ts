export { RootLayout } from './RootLayout.tsx'
