// Rooms in which agents work along. Without them a start loads nothing from here but `AiProvider.tsx`.
//
//   chat/    what such a room adds to an open chat: requests, tasks, cards, proposals
//   brain/   how agents are asked, followed and steered, and their results brought into the chat
//   data/    all that is kept: rooms, projects, agents, models, the market
//   rooms/ projects/ servers/ agents/ market/   the screens, made of `kit/`
//
// What somebody writes goes from `chat/requests` through `brain/run.ts` to the function `ai-agent-run`, whose rules both
// sides share (`supabase/functions/_brain/rules`). What it tells of its tasks stands on `chat/tasks/board.ts`, and
// `brain/deliveries` posts their answers, each once.
export { createAi } from './createAi.ts'
