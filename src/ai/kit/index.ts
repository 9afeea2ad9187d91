export { AgentCard } from './cards/AgentCard.tsx'
export { AgentFace } from './cards/AgentFace.tsx'
export { ListingCard } from './cards/ListingCard.tsx'
export { ModelBrandChip } from './cards/ModelBrandChip.tsx'
export { SurfaceCard } from './cards/SurfaceCard.tsx'
export { ActionRow } from './controls/ActionRow.tsx'
export { AppChip } from './controls/AppChip.tsx'
export { PrimaryButton } from './controls/PrimaryButton.tsx'
export { SegmentedControl } from './controls/SegmentedControl.tsx'
export { PlatformHeader } from './frame/PlatformHeader.tsx'
export { PlatformContent, PlatformScreen } from './frame/PlatformScreen.tsx'
export { PlatformState } from './frame/PlatformState.tsx'
export { SectionTitle } from './frame/SectionTitle.tsx'
export {
  agentDisplayAvatar,
  connectionIcon,
  connectionIconByType,
  localizedAgentDescription,
  localizedAgentName,
  localizedAgentRole,
  localizedConnectionName,
  localizedModelDescription,
} from './labels.ts'
