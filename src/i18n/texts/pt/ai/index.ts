export { aiRoom } from './aiRoom.ts'
export { aiPlatform } from './aiPlatform.ts'
export { browserAction } from './browserAction.ts'
export { serverTerminal } from './serverTerminal.ts'
export { mediaProgress } from './mediaProgress.ts'

// Not translated yet.
export { brainActivity } from '../../en/ai/brainActivity.ts'
export { brainTask } from '../../en/ai/brainTask.ts'
export { socialPublish } from '../../en/ai/socialPublish.ts'
