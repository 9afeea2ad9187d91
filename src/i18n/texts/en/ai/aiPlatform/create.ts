/*
 * Gives the English wording for creating an AI room, in the order a person meets it: describe the
 * task, look over the suggested team, choose a project and its connections, then set how freely
 * the agents may act. A project is optional throughout, so several texts come in two forms, one
 * for a room with a project and one for a room without. The sheet texts describe the choices in a
 * creation menu.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * The total in step is written out: step 2 reads "Step 2 of 4", so another number of steps means
 * editing this text in each language. The other tokens are {{count}} in specialists, {{category}}
 * in autoDetected and {{project}} in welcomeProject. autoDetecting needs no token, as no category
 * is known yet. welcome and welcomeProject are whole messages whose \n\n sets the closing question
 * apart as its own paragraph. They also state what the room can reach, so they must change when
 * the granting of services does.
 */
export const create: AiTexts['aiPlatform']['create'] = {
  title: 'Create AI room',
  step: 'Step {{step}} of 4',
  taskTitle: 'What do you want AI to do?',
  taskHint:
    'Write naturally in any language, even with slang or typos. Talvek will understand the goal and configure the team.',
  roomName: 'Room name',
  roomNameOptional: 'Room name · optional',
  roomNamePlaceholder: 'Talvek can name it from the task',
  planning: 'Understanding the task…',
  project: 'Project',
  newProject: 'New project',
  describe: 'Task',
  taskPlaceholder: 'For example: analyze the advertising strategy and suggest improvements.',
  popular: 'Direction hint · optional',
  teamTitle: 'Talvek suggests a team',
  teamHint:
    'The recommended team is shown first. Keep or remove its agents, then add any other specialist from the full catalog below.',
  marketingRoom: 'Marketing AI',
  defaultRoom: 'AI team',
  specialists: 'Selected: {{count}} agents',
  teamMembers: 'Team members',
  recommendedAgents: 'Recommended for the task',
  allAgents: 'All available AI agents',
  agentSearch: 'Search by profession or task',
  noAgentMatches: 'No matching agents',
  connectionsTitle: 'Project and connections',
  connectionsHint:
    'Talvek recommends the services needed for the goal. Already verified project services are granted automatically; a new account still requires your authorization.',
  connectionWorkspace: 'Project · optional',
  withoutProject: 'Without project',
  recommendedConnections: 'For this task',
  allConnections: 'All available connections',
  credentialsHint:
    'A service account cannot be authorized without you. Create the room now and link a project later, or create one here.',
  selectedProjectHint:
    'Only verified services selected for this task will be granted to the room. Other project connections stay inaccessible.',
  connectionProjectTitle: 'Project for connections',
  connectionProjectHint: 'Create or choose a project to connect services and servers.',
  openProjects: 'Open projects',
  connectAfterProject: 'Create the project first. You can then securely connect its services.',
  autonomyTitle: 'How independently can AI act?',
  autonomyHint: 'Choose a simple control level. Fine-grained permissions remain available later.',
  dangerHint: 'Payments, data deletion and security changes always require separate approval.',
  openChat: 'Create and open chat',
  connectLater: 'Connect later',
  noneConnected: 'Nothing connected yet',
  officialRole: 'Official Talvek agent',
  welcome:
    'The AI room is ready without a project. Services and servers are not available yet. You can create and link a project later in the room info.\n\nWhere shall we start?',
  welcomeProject:
    'The AI room is ready and linked to project {{project}}. Verified services needed for this task were granted to the room; other project connections remain inaccessible.\n\nWhere shall we start?',
  sheetAiHint: 'Describe the task in any language — Talvek will select a team and tools',
  sheetProjectHint: 'Combine rooms, agents and connections for one business',
  sheetMarketplaceHint: 'Find a ready AI specialist',
  autoDetected: 'Detected automatically: {{category}}',
  autoDetecting: 'Talvek will determine the direction automatically',
  autoHint: 'Just describe the task. Talvek will select the agents and required services after you continue.',
  withoutProjectTitle: 'You are creating this room without a project',
  withoutProjectWarning:
    'The AI agents can discuss and plan in the chat, but email, Stripe, databases and other external services will not work. Create or select a project and authorize the required services to let the agents perform real actions.',
}
