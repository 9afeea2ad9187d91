export { TabsLayout } from './TabsLayout.tsx'
