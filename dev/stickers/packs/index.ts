// Every pack, in the order in which people see them.
import { amphibianPack } from './amphibian.ts'
import { bananaPack } from './banana.ts'
import { bunnyPack } from './bunny.ts'
import { catPack } from './cat.ts'
import { eggplantPack } from './eggplant.ts'
import { flyPack } from './fly.ts'
import { ghostPack } from './ghost.ts'
import { hamsterPack } from './hamster.ts'
import { koalaPack } from './koala.ts'
import { noobCatPack } from './noob-cat.ts'
import type { Pack } from './pack.ts'
import { pizzaPack } from './pizza.ts'
import { roundCatPack } from './round-cat.ts'
import { shellPack } from './shell.ts'
import { shrimpPack } from './shrimp.ts'
import { dramaCatPack } from './drama-cat.ts'
import { duckPack } from './duck-at-work.ts'
import { penguinPack } from './awkward-penguin.ts'
import { raccoonPack } from './raccoon-decisions.ts'
import { capybaraPack } from './capybara-patience.ts'
import { unicornPack } from './unicorn.ts'

/**
 * Puts the packs of all characters into one ordered list. Each import is an array, since one
 * character can yield a plain pack and one with words, so `flat` comes first and the order here
 * decides the order within both groups.
 */
const numbered = [
  pizzaPack,
  koalaPack,
  bunnyPack,
  bananaPack,
  catPack,
  eggplantPack,
  unicornPack,
  ghostPack,
  shrimpPack,
  roundCatPack,
  flyPack,
  amphibianPack,
  shellPack,
  noobCatPack,
  hamsterPack,
].flat()

/**
 * `filter` keeps the order, so plain packs come first and those with words last. The five in the
 * middle skip the filter: Drama Cat stays there although its category is `text`.
 */
export const packs: readonly Pack[] = [
  ...numbered.filter(({ category }) => category === 'plain'),
  ...[dramaCatPack, duckPack, penguinPack, raccoonPack, capybaraPack].flat(),
  ...numbered.filter(({ category }) => category === 'text'),
]
