export { aiRoom } from './aiRoom.ts'
export { aiPlatform } from './aiPlatform.ts'
export { browserAction } from './browserAction.ts'
export { serverTerminal } from './serverTerminal.ts'
export { mediaProgress } from './mediaProgress.ts'
export { brainActivity } from './brainActivity.ts'
export { brainTask } from './brainTask.ts'

// Not translated yet.
export { socialPublish } from '../../en/ai/socialPublish.ts'
