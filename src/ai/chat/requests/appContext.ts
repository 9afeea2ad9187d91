/*
 * Builds the plain record that tells the service where a request comes from and what can be done
 * there. Nothing is fetched or kept: the result follows from the arguments, the package version
 * and one session id made when the module loads. The room's two permission flags are read once and
 * feed both the list of abilities and the access block, so the two agree.
 */
import { version } from '../../../../package.json'
import type {
  AssistantAppContext,
  AssistantContextItem,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Conversation } from '../../../messaging/index.ts'
import type { AgentListing } from '../../data/records/index.ts'

/** One for each start of the application. */
const sessionId = crypto.randomUUID()

/** From where a request comes, and what can be done there. */
export function appContextOf({
  room,
  context,
  agents,
  inputKind,
  pendingAction,
  role,
}: {
  room: Conversation | undefined
  /**
   * Only the roles of the last four items are used, oldest first; their text stays out of this
   * record.
   */
  context: readonly AssistantContextItem[]
  agents: readonly AgentListing[]
  inputKind: AssistantAppContext['state']['inputKind']
  pendingAction: string
  /** By what name the Brain goes. */
  role: string
}): AssistantAppContext {
  const isVoice = inputKind === 'audio'
  // A room that isn't known, or has no AI settings, counts as not allowing web or media: absence
  // never grants anything.
  const web = !!room?.aiRoom?.allowWeb
  const media = !!room?.aiRoom?.allowImages
  return {
    location: {
      app: 'Talvek',
      version,
      module: 'ai_room_chat',
      feature: isVoice ? 'voice_message' : 'assistant_chat',
    },
    role,
    available: [
      'reply',
      ...(isVoice ? ['transcribe_audio'] : []),
      'use_recent_chat_context',
      ...(web ? ['web_search'] : []),
      ...(media ? ['analyze_image', 'generate_image', 'generate_video'] : []),
      ...(agents.length ? ['coordinate_installed_agents'] : []),
    ],
    goal: isVoice ? 'understand_voice_message_and_reply' : 'route_with_brain_runtime_v2',
    state: {
      screen: 'chat',
      roomTitle: room?.title ?? '',
      participantCount: room?.memberCount ?? 0,
      inputKind,
      pendingAction,
      installedAgentIds: agents.map(({ agentTemplateId }) => agentTemplateId),
    },
    access: {
      manageAgents: room?.canManageAiAgents === true,
      manageProject: room?.canManageAiProject === true,
      web,
      media,
    },
    recentActions: context
      .slice(-4)
      .map(({ role }) => (role === 'assistant' ? 'agent_response' : 'user_message')),
    session: { id: sessionId },
  }
}
