import type { AgentPermissions, Autonomy, PermissionMode } from '../../data/index.ts'

export const ACTION_PERMISSION_KEYS = [
  'projectData',
  'campaignDrafts',
  'campaignChanges',
  'messages',
  'browser',
  'payments',
] as const
export const PERMISSION_MODES = ['auto', 'approval', 'read_only', 'blocked'] as const
export const AUTONOMY_PRESETS = ['advice', 'approval', 'autonomous'] as const

type ActionPermissions = Record<(typeof ACTION_PERMISSION_KEYS)[number], PermissionMode>

/** Payments are never among them: only the matrix allows those. */
export const autonomyPresetPermissions: Readonly<Record<Autonomy, ActionPermissions>> = {
  advice: {
    projectData: 'read_only',
    campaignDrafts: 'blocked',
    campaignChanges: 'blocked',
    messages: 'blocked',
    browser: 'blocked',
    payments: 'blocked',
  },
  approval: {
    projectData: 'auto',
    campaignDrafts: 'auto',
    campaignChanges: 'approval',
    messages: 'approval',
    browser: 'approval',
    payments: 'blocked',
  },
  autonomous: {
    projectData: 'auto',
    campaignDrafts: 'auto',
    campaignChanges: 'auto',
    messages: 'auto',
    browser: 'auto',
    payments: 'blocked',
  },
}

/** An agent whose bounds nobody has set here works and asks. */
export const withUsualActions = (stored: AgentPermissions): AgentPermissions => ({
  ...autonomyPresetPermissions.approval,
  ...stored,
})

/** The preset that these permissions are; those of nobody's choice count as the usual one. */
export const presetOf = (permissions: AgentPermissions): Autonomy =>
  AUTONOMY_PRESETS.find((preset) =>
    ACTION_PERMISSION_KEYS.every((key) => permissions[key] === autonomyPresetPermissions[preset][key]),
  ) ?? 'approval'
