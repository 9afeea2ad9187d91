export { DesktopWindowTitlebar } from './DesktopWindowTitlebar.tsx'
