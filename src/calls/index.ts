export { CallProvider, useCall, type CallPhase } from './CallProvider.tsx'
