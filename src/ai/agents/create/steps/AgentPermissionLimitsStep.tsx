/*
 * Sets how far the agent may act on its own, with one row per permission in the draft; the matrix
 * hands back the whole set, which replaces the old one.
 */
import { type TextKey, useTranslation } from '../../../../i18n/index.ts'
import { PermissionMatrix } from '../../permissions/PermissionMatrix.tsx'
import type { StepProps } from './step.ts'

/**
 * Rows come from the draft's keys, such as read and external_action. A key without a text is shown
 * as it is.
 */
export function AgentPermissionLimitsStep({ maker: { edit }, state: { draft } }: StepProps) {
  const { t } = useTranslation()
  return (
    <PermissionMatrix
      rows={Object.keys(draft.permissions).map((key) => ({
        key,
        title: t(`aiPlatform.agentCreate.permissionLabels.${key}` as TextKey, { defaultValue: key }),
      }))}
      permissions={draft.permissions}
      onChange={(permissions) => edit({ permissions })}
    />
  )
}
