export { CloudProvider, useCloud } from './CloudProvider.tsx'
