// From a wish in somebody's own words to a room that works on it: team, project, services, how freely agents act.
import { createStore } from 'zustand/vanilla'
import type { Translate } from '../../../i18n/index.ts'
import type { MessengerActions } from '../../../messaging/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { DEFAULT_VIDEO_GENERATOR_ID, makesVideos, OFFICIAL_AGENT_TEMPLATES } from '../../data/index.ts'
import type {
  AgentTemplate,
  AiPlatformRepository,
  AiProject,
  Autonomy,
  ProjectConnection,
  RoomSetupPlan,
} from '../../data/index.ts'
import { brainAgent } from '../../brain/brainAgent.ts'

export const STEPS = 4
const LONGEST_TITLE = 60

export type Wizard = ReturnType<typeof createWizard>

export type WizardState = {
  step: number
  task: string
  roomName: string
  /** What the planner proposes for the task as it stands. */
  plan: RoomSetupPlan | null
  agents: readonly AgentTemplate[]
  /** In the order in which they were chosen. */
  chosen: readonly string[]
  videoGeneratorId: string
  autonomy: Autonomy
  projects: readonly AiProject[]
  /** Empty without a project. */
  projectId: string
  /** Of that project: what it has, and what it could have. */
  /** The project's; null as long as they couldn't be read. */
  connections: readonly ProjectConnection[] | null
  busy: 'planning' | 'addingProject' | 'creating' | 'opening' | null
}

type Needs = {
  platform: Pick<
    AiPlatformRepository,
    'planRoomSetup' | 'listProjects' | 'listProjectConnections' | 'createProject' | 'saveRoom'
  >
  messenger: Pick<MessengerActions, 'createAiRoom' | 'sendAgentText' | 'deleteConversation'>
  projectId: string
  showAlert: (title: string, message: string, tone?: 'danger') => void
  /** With the task ready to be sent: the first answer is a press away. */
  openChat: (roomId: string, task: string) => void
  t: Translate
  now?: () => number
}

export function createWizard({
  platform,
  messenger,
  projectId,
  showAlert,
  openChat,
  t,
  now = Date.now,
}: Needs) {
  const store = createStore<WizardState>(() => ({
    step: 1,
    task: '',
    roomName: '',
    plan: null,
    agents: OFFICIAL_AGENT_TEMPLATES,
    chosen: [],
    videoGeneratorId: DEFAULT_VIDEO_GENERATOR_ID,
    autonomy: 'autonomous',
    projects: [],
    projectId,
    connections: projectId ? null : [],
    busy: null,
  }))
  const { getState, setState } = store
  /** Without a line, a room that could not be set up stays there: the next try sets up the same one. */
  let leftOver: { id: string; title: string } | undefined

  /** One thing at a time: a second press does nothing. */
  async function alone(busy: WizardState['busy'], work: () => Promise<void>) {
    if (getState().busy) return
    setState({ busy })
    await work()
    setState({ busy: null })
  }

  const chooseProject = (id: string) =>
    id !== getState().projectId && setState({ projectId: id, connections: id ? null : [] })

  function settings(roomId: string) {
    const { task, plan, chosen, projectId, connections, autonomy, videoGeneratorId } = getState()
    const isNeeded = ({ status, type }: ProjectConnection) =>
      status === 'connected' && plan!.connectionTypes.includes(type)
    return {
      roomId,
      ...(projectId && { projectId }),
      task: task.trim(),
      category: plan!.category,
      agentTemplateIds: [...chosen],
      // unread ones are left to the service: it gives what is connected
      connectionTypes: connections?.filter(isNeeded).map(({ type }) => type) ?? plan!.connectionTypes,
      autonomy,
      workflow: plan!.workflow,
      ...(needsVideoGenerator(getState()) && { videoGeneratorId }),
      createdAt: new Date(now()).toISOString(),
    }
  }

  return {
    store,
    goTo: (step: number) => setState({ step }),
    /** Another task needs another team. */
    describe: (task: string) => setState({ task, plan: null, chosen: [] }),
    nameRoom: (roomName: string) => setState({ roomName }),
    chooseVideoGenerator: (videoGeneratorId: string) => setState({ videoGeneratorId }),
    chooseAutonomy: (autonomy: Autonomy) => setState({ autonomy }),
    chooseProject,

    toggleAgent: (id: string) =>
      setState(({ chosen }) => ({
        chosen: chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id],
      })),

    async plan() {
      const task = getState().task.trim()
      if (!task) return
      await alone('planning', async () => {
        try {
          const { agents, ...plan } = await platform.planRoomSetup(task, 'other')
          setState({ agents, plan, chosen: plan.agentIds, step: 2 })
        } catch (error) {
          const isSignedOut = (error as Error).message === 'room_planner_auth_required'
          showAlert(
            t('aiRoom.errorTitle'),
            t(isSignedOut ? 'brainTask.roomPlannerAuthRequired' : 'brainTask.roomPlannerUnavailable'),
            'danger',
          )
        }
      })
    },

    /** For as long as the screen shows this project; others may connect services meanwhile, on screens above it. */
    followProject(id: string): () => void {
      let isOver = false
      const show = (found: Partial<WizardState>) => {
        if (!isOver) setState(found)
      }
      platform.listProjects().then(
        (projects) => {
          show({ projects })
          if (!isOver && !projects.some((project) => project.id === id)) chooseProject('')
        },
        () => show({ projects: [] }),
      )
      if (id)
        platform.listProjectConnections(id).then(
          (connections) => show({ connections }),
          () => {}, // what is known stays
        )
      return () => void (isOver = true)
    },

    /** Whether there is one now. */
    async addProject(name: string): Promise<boolean> {
      let isAdded = false
      await alone('addingProject', async () => {
        try {
          const project = await platform.createProject(name)
          setState(({ projects }) => ({
            projects: [...projects.filter(({ id }) => id !== project.id), project],
          }))
          chooseProject(project.id)
          isAdded = true
        } catch (error) {
          showAlert(
            t('aiPlatform.projects.createError'),
            errorText(error, t('aiPlatform.states.errorHint')),
            'danger',
          )
        }
      })
      return isAdded
    },

    /** All of the room, or nothing of it. */
    async create() {
      const { plan, chosen, task, roomName, projects, projectId } = getState()
      if (!plan || !chosen.length) return
      const title = roomName.trim() || titleFrom(task) || t('aiPlatform.create.defaultRoom')
      const again = leftOver?.title === title ? leftOver.id : undefined
      leftOver = undefined
      let roomId = again
      let isMade = false
      await alone('creating', async () => {
        try {
          roomId ??= (await messenger.createAiRoom(title, [])).id
          await platform.saveRoom(settings(roomId))
          const project = projects.find(({ id }) => id === projectId)
          const welcome = project
            ? t('aiPlatform.create.welcomeProject', { project: project.name })
            : t('aiPlatform.create.welcome')
          await messenger.sendAgentText(roomId, welcome, brainAgent(t)).catch(() => {}) // a room without a greeting is one, too
          isMade = true
        } catch (error) {
          const id = roomId
          if (id)
            await messenger.deleteConversation(id).catch(() => {
              if (!again) leftOver = { id, title }
            })
          showAlert(t('aiRoom.errorTitle'), errorText(error, t('aiRoom.errorHint')))
        }
      })
      if (!isMade) return
      setState({ busy: 'opening' }) // until the chat takes the screen's place
      openChat(roomId!, task.trim())
    },
  }
}

/** The beginning of the task; half an emoji would show as a question mark. */
const titleFrom = (task: string) =>
  task
    .trim()
    .replace(/\s+/g, ' ')
    .slice(0, LONGEST_TITLE)
    .replace(/[\uD800-\uDBFF]$/, '')

export const needsVideoGenerator = ({ agents, chosen }: Pick<WizardState, 'agents' | 'chosen'>) =>
  agents.some(({ id, capabilities }) => chosen.includes(id) && makesVideos(capabilities))
