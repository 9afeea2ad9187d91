export { TabsLayout as default } from '../../src/main/tabs/TabsLayout.tsx'
