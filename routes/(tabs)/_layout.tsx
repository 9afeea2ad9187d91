export { TabsLayout as default } from '../../src/frame/tabs/index.ts'
