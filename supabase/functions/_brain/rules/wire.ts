// What the page and `ai-agent-run` say to each other.
import type { PermissionKey } from './forms.ts'

export type AgentModelRef = { kind: 'llm' | 'image' | 'video' | 'tool'; provider: string; id: string }
export type MessageAgent = { id: string; name: string; role: string; emoji: string; model?: AgentModelRef }

export type BrainTaskStatus =
  | 'queued'
  | 'planning'
  | 'running'
  | 'verifying'
  | 'waiting_external'
  | 'waiting_retry'
  | 'waiting_input'
  | 'waiting_approval'
  | 'paused'
  | 'uncertain'
  | 'completed'
  | 'partial'
  | 'failed'
  | 'cancelled'

// Requests.

export type AiRunDecision =
  | 'poll'
  | 'inspect'
  | 'inspect_tasks'
  | 'command'
  | 'answer_question'
  | 'confirm_plan'
  | 'approve_action'
  | 'reject'
  | 'inspect_image_results'
  | 'read_image_result'

/** Bytes travel as base64 text, here and below. */
export type BrainImage = { id: string; mimeType: string; data: string }
export type BrainDocument = { id: string; name: string; mimeType: string; data: string; byteLength: number }

/** One message of the room, as a model gets to read it. */
export type AssistantContextItem = {
  role: 'assistant' | 'user'
  sender: string
  text: string
  id?: string
  senderId?: string
  replyToId?: string
  attachment?: {
    kind: string
    mimeType: string
    fileName?: string
    caption?: string
    durationMs?: number
    width?: number
    height?: number
    size?: number
    hasAudio?: boolean
  }
  replyTarget?: { id: string; sender: string; text: string }
}

/** Where a request comes from, and what the page can do with the answer. */
export type AssistantAppContext = {
  location: { app: string; version: string; module: 'ai_room_chat'; feature: string }
  role: string
  available: string[]
  goal: string
  state: {
    screen: string
    roomTitle: string
    participantCount: number
    inputKind: 'text' | 'image' | 'document' | 'audio'
    pendingAction: string
    installedAgentIds: string[]
  }
  access: { manageAgents: boolean; manageProject: boolean; web: boolean; media: boolean }
  recentActions: string[]
  session: { id: string }
}

export type BrainQuestionAnswer = { questionId: string; version: number; optionIds: string[]; text: string }

export type BrainTaskCommand =
  | { kind: 'pause' | 'resume' | 'cancel' }
  /** Files that are left out stay as they are, an empty list removes them. */
  | {
      kind: 'amend'
      planVersion: number
      prompt: string
      images?: BrainImage[]
      documents?: (Omit<BrainDocument, 'byteLength'> & { byteLength?: number })[]
    }
  | { kind: 'budget'; budgetEur: number }
  | { kind: 'restore_inputs'; planVersion: number; images: BrainImage[]; documents?: BrainDocument[] }

export type AiRunRequest = {
  conversationId: string
  prompt: string
  context?: AssistantContextItem[]
  locale?: string
  appContext?: AssistantAppContext
  /** The same for every call that belongs to one run. */
  requestKey?: string
  background?: boolean
  textDeliveryVersion?: 1
  imageDeliveryVersion?: 1
  documents?: BrainDocument[]
  images?: BrainImage[]
  image?: Omit<BrainImage, 'id'>
  audio?: Omit<BrainImage, 'id'>
  requestedAgentId?: string
  providerConnectionId?: string
  selectedAttachmentIds?: string[]
  currentAttachmentId?: string
  videoJobId?: string
  videoAction?: 'poll'

  /** What is wanted of a task; a new run has none. */
  runtimeDecision?: AiRunDecision
  runtimeTaskId?: string
  runtimeApprovalId?: string
  /** One for each word of a person: sent again, it changes nothing a second time. */
  commandId?: string
  expectedRevision?: number
  planVersion?: number
  scopeHash?: string
  questionAnswer?: BrainQuestionAnswer
  taskCommand?: BrainTaskCommand
  includeMemberActivity?: boolean
  taskCursor?: string
  imageCursor?: string
  operationId?: string
}

// Replies.

export type BrainActivity = {
  phase?:
    'queued' | 'planning' | 'thinking' | 'consulting' | 'tool' | 'verifying' | 'waiting_external' | 'retrying'
  tool?: { key: string; operation: PermissionKey; connectionType: string }
  agents?: { id: string; name: string }[]
  step?: { position: number; title: string }
}

export type BrainRuntime = {
  /** "3": a task that is kept, followed and steered. */
  version: string
  taskId: string
  /** Grows with every change that a page can see. */
  revision: number
  planVersion: number
  status: BrainTaskStatus
  budgetEur: number
  usage: { estimatedCostEur: number }
  activity?: BrainActivity
}

export type BrainPlan = { summary: string; steps: { position: number; title: string }[] }
export type BrainReview = {
  id: string
  kind: 'plan' | 'action'
  planVersion: number
  scopeHash: string
  expired: boolean
}
export type BrainApproval = { id: string; summary: string; toolKey: string }

export type BrainInputRequest = {
  taskId: string
  /** Absent on one that only shows attachments. */
  questionId?: string
  version: number
  kind: 'single' | 'multiple'
  question: string
  options: {
    id: string
    label: string
    description?: string
    recommended?: boolean
    attachmentIds?: string[]
  }[]
  allowText?: boolean
  taskRevision?: number
}

/** A file of the room that a task asks the page to supply. */
export type BrainRoomMediaRequest = {
  version: 1
  requestId: string
  taskId: string
  messageId: string
  projectId: string
  planVersion: number
  mediaKind: 'image' | 'video'
  status: 'pending' | 'ready'
}

/** A picture that the page posts, once: by its operation everybody knows it again. */
export type BrainImageResult = {
  sourceOperationId: string
  data?: string
  url?: string
  mimeType: string
  width: number
  height: number
  caption: string
  agent?: MessageAgent
}

export type GeneratedVideo = {
  jobId: string
  label?: string
  mimeType: 'video/mp4'
  hasAudio?: boolean
  soundtrackMimeType?: 'audio/mpeg'
  width: number
  height: number
  durationMs: number
  caption: string
  agent?: MessageAgent
}

/** What an agent proposes, and the page carries out once a person has agreed. */
export type AgentProposals = {
  browserAction?: BrowserAction
  terminalAction?: ServerCommandDraft
  databaseAction?: DatabaseInspectionDraft
  developerAction?: DeveloperActionDraft
  socialAction?: SocialActionDraft
  /** Of several proposals of one kind, the newest counts. */
  proposedAt?: string
}

export type BrowserAction = {
  kind: 'utility_submission'
  provider: string
  siteUrl: string
  siteTitle: string
  fields: { key: string; label: string; value: string; sensitive: boolean }[]
  missingFields: string[]
}

/** What the agents' browser has come to. */
export type BrowserReply = Pick<BrowserAction, 'siteUrl' | 'siteTitle'> &
  (
    | { stage: 'submitted' | 'uncertain' }
    | ({ fields: BrowserAction['fields']; confirmationToken: string } & (
        | { stage: 'ready'; screenshot: string; mimeType: string }
        | {
            stage: 'human_required'
            liveViewUrl: string
            /** "submission": the person sends the form, too. */
            humanMode?: 'submission'
            browserStatus?: string
            resumeError?: string
          }
      ))
  )

export type ServerCommandDraft = {
  connectionId: string
  connectionName: string
  command: string
  explanation?: string
}

type RoomConnection = { projectId: string; roomId: string; connectionId: string }

export type DatabaseInspectionDraft = RoomConnection & {
  kind: string
  connectionName: string
  tableName?: string
  queryText?: string
}

export type DeveloperActionDraft = RoomConnection & {
  connectionName?: string
  baseSha: string
  files: { path: string }[]
  unifiedDiff: string
  summary: string
}

export type SocialActionDraft = RoomConnection & {
  /** "delete_content", or something to be published. */
  kind: string
  connectionName: string
  text?: string
  title?: string
  destination?: string
  linkUrl?: string
  privacyLevel?: string
  mediaKind?: string
  mediaMessageId?: string
  testMode?: boolean
  isAigc?: boolean
  providerPostId?: string
  providerPostUrl?: string
}

export type AiRunMode =
  'single' | 'team' | 'image' | 'video' | 'video_batch' | 'video_pending' | 'video_batch_pending'

export type AiRunResult = AgentProposals & {
  agents: { agent: MessageAgent }[]
  finalAnswer: string
  mode?: AiRunMode
  provider?: string
  model?: AgentModelRef
  background?: boolean
  requestKey?: string
  runtime?: BrainRuntime
  /** What a voice message says. */
  transcript?: string
  sources?: { title: string; url: string }[]
  image?: Omit<BrainImageResult, 'sourceOperationId'> & { sourceOperationId?: string }
  video?: GeneratedVideo
  videos?: GeneratedVideo[]
  mediaExplanation?: string
  failedVariantCount?: number
  /** Whether the answer still waits for a page that posts it; "legacy": no page ever does. */
  textDelivery?: 'legacy' | 'pending' | 'delivered'

  plan?: BrainPlan
  review?: BrainReview
  approval?: BrainApproval
  inputRequest?: BrainInputRequest
  inputRequests?: BrainInputRequest[]
  roomMediaRequests?: BrainRoomMediaRequest[]
  /** Files that the task began with and no longer has. */
  inputRestoration?: {
    images: { id: string; mimeType: string }[]
    documents?: { id: string; name: string; mimeType: string; byteLength: number }[]
  }
  priorWork?: { succeeded: number; failed: number }

  taskSnapshots?: BrainTaskSnapshot[]
  nextTaskCursor?: string | null
  /** What others' tasks are at, without a word of what they are about. */
  memberActivity?: BrainRuntime[]
  imageResults?: { taskId: string; operationId: string }[]
  nextImageCursor?: string | null
  imageResult?: { taskId: string; operationId: string; delivered: boolean; image?: BrainImageResult }
}

/** A task as a page sees it. */
export type BrainTaskSnapshot = AiRunResult & { runtime: BrainRuntime }
