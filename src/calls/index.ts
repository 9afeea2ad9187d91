export { CallProvider, useCall } from './CallProvider.tsx'
