export { AgentCard } from './cards/AgentCard.tsx'
export { AgentFace } from './cards/AgentFace.tsx'
export { ListingCard } from './cards/ListingCard.tsx'
export { ModelBrandChip } from './cards/ModelBrandChip.tsx'
export { NoteCard } from './cards/NoteCard.tsx'
export { RowsCard } from './cards/RowsCard.tsx'
export { SurfaceCard } from './cards/SurfaceCard.tsx'
export { ActionRow } from './controls/ActionRow.tsx'
export { AppChip } from './controls/AppChip.tsx'
export { ChoiceCards } from './controls/ChoiceCards.tsx'
export { PlatformField } from './controls/PlatformField.tsx'
export { PrimaryButton } from './controls/PrimaryButton.tsx'
export { ReadAgainRow } from './controls/ReadAgainRow.tsx'
export { connectionIcon } from './connectionIcons.ts'
export { SegmentedControl } from './controls/SegmentedControl.tsx'
export { Chips, Stack } from './frame/Arrangement.tsx'
export { ListStillReading } from './frame/ListStillReading.tsx'
export { PlatformFooter } from './frame/PlatformFooter.tsx'
export { PlatformHeader } from './frame/PlatformHeader.tsx'
export { PlatformContent, PlatformScreen } from './frame/PlatformScreen.tsx'
export { PlatformState } from './frame/PlatformState.tsx'
export { PlatformSteps } from './frame/PlatformSteps.tsx'
export { SectionTitle } from './frame/SectionTitle.tsx'
export { StillReading } from './frame/StillReading.tsx'
export {
  capabilityLabel,
  localizedAgentDescription,
  localizedAgentName,
  localizedAgentRole,
  localizedCategory,
  localizedConnectionName,
  localizedConnectionPurpose,
  localizedModelDescription,
} from './labels.ts'
export { plainly } from './plainly.ts'
export { useAlerts } from './useAlerts.ts'
export { type Reading, useReading } from './useReading.ts'
