export { DesktopWorkspace as default } from '../../src/main/workspace/DesktopWorkspace.tsx'
