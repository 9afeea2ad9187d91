export { ChatList } from './ChatList.tsx'
export {
  desktopChatFilter,
  desktopLandingChat,
  desktopPanel,
  matchesDesktopChatFilter,
  rememberDesktopChat,
  type DesktopChatFilter,
  type DesktopPanel,
} from './chatFilter.ts'
export { CreateButton } from './CreateButton.tsx'
export { DesktopConversationSidebar } from './DesktopConversationSidebar.tsx'
export { DesktopEmptyMessenger } from './DesktopEmptyMessenger.tsx'
export { DesktopWindowTitlebar } from './DesktopWindowTitlebar.tsx'
export { DesktopWorkspace } from './DesktopWorkspace.tsx'
export { DesktopWorkspaceNavigation } from './DesktopWorkspaceNavigation.tsx'
export { listTime } from './listTime.ts'
export { previewText } from './previewText.ts'
export { SearchField } from './SearchField.tsx'
export { SidebarHeading, SidebarTop } from './Sidebar.tsx'
