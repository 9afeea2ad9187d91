export { Sidebar, SidebarHeading, SidebarTop } from './Sidebar.tsx'
