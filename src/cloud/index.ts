export { CloudProvider, useCloud, type CloudInboxChat } from './CloudProvider.tsx'
