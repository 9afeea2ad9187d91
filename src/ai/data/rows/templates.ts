/*
 * Reads an agent's row into a template, strict about what an agent can't do without and lenient
 * about the rest. Id, name, description, category, role and instructions must be text and the
 * strategy readable, or there is no template. Other fields get a usual value or stay undefined.
 * Drafts are read through here too, so a stricter check also makes drafts disappear.
 */
import { OFFICIAL_AGENT_TEMPLATES } from '../catalogue/index.ts'
import type { AgentTemplate } from '../records/index.ts'
import { agentPermissionsFromRow } from './permissions.ts'
import { readModelStrategy } from './strategy.ts'
import { isText, oneOf, rowOf, textOf, textsOf } from './values.ts'

/**
 * A column left out of a query reads like an empty one: without `purpose` the role takes its
 * place, but without `role` there is no template. `status` and `updated_at` are used by
 * `agentDraftFromRow`, not here.
 */
export const AGENT_TEMPLATE_COLUMNS =
  'id,core_id,slug,owner_type,name,name_en,description,avatar_url,category,role,purpose,response_style,instructions,restrictions,capabilities,model_strategy,model_profile,model_policy,required_connection_types,permission_defaults,official,verified,featured,template_kind,starter_prompts,owner_id,status,updated_at'

const OWNERS = ['ruvo', 'community', 'user'] as const
/**
 * Unlike an unknown owner, an unknown kind has no fallback and stays undefined.
 */
const KINDS = ['core', 'workflow', 'legacy', 'community', 'user'] as const
/**
 * Any other profile, or none, reads as 'balanced'.
 */
const DEMANDING = ['reasoning', 'multimodal'] as const

export function agentTemplateFromRow(value: unknown): AgentTemplate | undefined {
  const row = rowOf(value)
  if (!row) return undefined
  const { id, name, description, category, role, instructions } = row
  const modelStrategy = readModelStrategy(row['model_strategy'])
  if (!isText(id) || !isText(name) || !isText(description) || !isText(category)) return undefined
  if (!isText(role) || !isText(instructions) || !modelStrategy) return undefined
  // An unknown owner such as 'martian' counts as a user, so it doesn't get the platform's author
  // name.
  const ownerType = oneOf(row['owner_type'], OWNERS) ?? 'user'
  // Needed for the avatar alone, and used when the row has none or an empty one.
  const builtIn = OFFICIAL_AGENT_TEMPLATES.find((template) => template.id === id)
  // The flags below have to be exactly `true`: a text 'true' or a 1 counts as false.
  return {
    id,
    coreId: textOf(row['core_id']),
    slug: textOf(row['slug']),
    name,
    nameEn: textOf(row['name_en']),
    description,
    avatar: textOf(row['avatar_url']) || (builtIn?.avatar ?? '✨'),
    ownerType,
    authorName: ownerType === 'ruvo' ? 'Talvek' : 'Talvek user',
    official: row['official'] === true,
    verified: row['verified'] === true,
    featured: row['featured'] === true,
    templateKind: oneOf(row['template_kind'], KINDS),
    category,
    role,
    purpose: textOf(row['purpose']) ?? role,
    responseStyle: textOf(row['response_style']),
    instructions,
    restrictions: textsOf(row['restrictions']) ?? [],
    capabilities: textsOf(row['capabilities']) ?? [],
    modelProfile: oneOf(row['model_profile'], DEMANDING) ?? 'balanced',
    modelPolicy: textOf(row['model_policy']),
    starterPrompts: textsOf(row['starter_prompts']) ?? [],
    modelStrategy,
    requiredConnectionTypes: textsOf(row['required_connection_types']) ?? [],
    permissions: agentPermissionsFromRow(row['permission_defaults']),
  }
}
