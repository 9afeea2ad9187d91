import { costumes } from './costumes.ts'
import { food } from './food.ts'
import { home } from './home.ts'
import { music } from './music.ts'
import { outside } from './outside.ts'
import { work } from './work.ts'

/** Things to hold, drawn around the hand at (0, 0). Some move. */
export const props = { ...food, ...home, ...music, ...outside, ...work } satisfies Record<
  string,
  string | ((time: number) => string)
>
export type PropName = keyof typeof props

export { costumes }
export type CostumeName = keyof typeof costumes
