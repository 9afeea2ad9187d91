/*
 * Merges three tables of places into one; a later table wins a repeated name.
 */
import { home } from './home.ts'
import { outside } from './outside.ts'
import { work } from './work.ts'

export type { Scene } from './scene.ts'

/** Places to be in. */
export const scenes = { ...home, ...outside, ...work }
export type SceneName = keyof typeof scenes
