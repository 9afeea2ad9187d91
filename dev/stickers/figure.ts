// Puts somebody into a pose, with what they hold and wear.
import type { Character } from './characters/index.ts'
import { faceOf } from './faces.ts'
import type { Hand, Pose, Spot } from './poses.ts'
import { at, limb, oval, type Point } from './shapes.ts'
import { wave } from './time.ts'

/**
 * Soles rest on this height, and the whole pose turns and stretches around it.
 */
const GROUND = 232

/**
 * Pieces of markup. Those for one hand are drawn around (0, 0) and moved to it, while worn is
 * added as it is and so needs the character's own coordinates.
 */
type Held = { right?: string; left?: string; both?: string; worn?: string }

/** Where a hand is, from the shoulder or from the part that it touches. `out` points away from the body. */
function placeOf(who: Character, side: number, [spot, x = 0, y = 0]: Hand): Point {
  const [shoulderX, shoulderY] = who.shoulders[side < 0 ? 0 : 1]
  const [eyesX, eyesY, half] = who.eyes
  // Typed by Spot, so a new spot won't compile without a place here. For high the smaller y wins:
  // the duck's shoulder gives 96 and its top 36, so the hand goes to 36.
  const places: Record<Spot, Point> = {
    rest: [shoulderX + side * 16, shoulderY + 32],
    hip: [shoulderX + side * 4, shoulderY + 34],
    up: [shoulderX + side * 30, shoulderY - 42],
    high: [shoulderX + side * 16, Math.min(shoulderY - 70, who.top[1] - 6)],
    side: [shoulderX + side * 40, shoulderY - 6],
    low: [shoulderX + side * 30, shoulderY + 28],
    out: [shoulderX + side * 36, shoulderY + 2],
    back: [shoulderX - side * 4, shoulderY + 20],
    front: [who.belly[0] + side * 18, who.belly[1]],
    mouth: [who.mouth[0] + side * 18, who.mouth[1] + 10],
    cheek: [eyesX + side * (half + 22), eyesY + 18],
    eye: [eyesX + side * half, eyesY],
    top: [who.top[0] + side * 42, who.top[1] + 10],
    chin: [who.mouth[0] + side * 12, who.mouth[1] + 22],
  }
  const [baseX, baseY] = places[spot]
  // x is multiplied by side, so a positive value moves either hand outwards.
  return [baseX + side * x, baseY + y]
}

/** How far an elbow stands out. Raised arms pass beside the eyes. */
const bends: Partial<Record<Spot, number>> = { hip: 30, top: 52, high: 46 }

function arm(who: Character, side: number, hand: Hand, holds = '') {
  const [fromX, fromY] = who.shoulders[side < 0 ? 0 : 1]
  const [x, y] = placeOf(who, side, hand)
  const { colour, width, hand: glove = colour } = who.arm
  const bend = bends[hand[0]] ?? 10
  // The elbow is the middle of the arm, pushed outwards by the bend and 12 down. The ghost's right
  // arm at rest runs from 182, 146 to 198, 178 with its control point at 200, 174.
  const d = `M${fromX} ${fromY}Q${(fromX + x) / 2 + side * bend} ${(fromY + y) / 2 + 12} ${x} ${y}`
  // The hand comes after what it holds, so it seems to grip it.
  return (
    limb(d, colour, width) + at({ x, y }, holds) + oval(x, y, width * 0.55 + 4, width * 0.55 + 4, glove, 4.5)
  )
}

/**
 * Needs both hips and foot; figure checks only hips, so a character with hips must set foot too. A
 * lift of 10 puts the foot at 222 and tilts it by 8 degrees.
 */
const leg = (who: Character, side: number, lift: number) => {
  const [x, y] = who.hips![side < 0 ? 0 : 1]
  return {
    leg: limb(`M${x} ${y}L${x + side * 3} ${GROUND - lift}`, who.arm.colour, Math.min(12, who.arm.width)),
    foot: at(
      { x: x + side * 6, y: GROUND - lift, turn: side * lift * 0.8 },
      oval(0, 0, 15, 9, who.foot!, 4.5),
    ),
  }
}

export function figure(who: Character, pose: Pose, held: Held, time: number, sits = false) {
  const { x = 0, y = 0, turn = 0, tall = 1, lean = 0, stuffed = 0, steps = [0, 0] } = pose
  const motion = { time, swing: wave(time, 1, 0.14) + lean / 12, stuffed }
  // Sitting, or having no hips, makes this falsy and leaves out legs and feet.
  const legs = !sits && who.hips && [leg(who, -1, steps[0]), leg(who, 1, steps[1])]
  // This is the painting order: a later piece covers an earlier one, so arms and what they hold
  // lie over the face and clothes.
  const drawn =
    (who.behind?.(motion) ?? '') +
    who.body(motion) +
    faceOf(pose, who, time) +
    (who.front?.(motion) ?? '') +
    (held.worn ?? '') +
    (held.both ? at({ x: who.belly[0], y: who.belly[1] - 6 }, held.both) : '') +
    (pose.left ? arm(who, -1, pose.left, held.left) : '') +
    (pose.right ? arm(who, 1, pose.right, held.right) : '')
  // The last translate runs first and puts the ground point at the origin, so stretching and
  // leaning leave the base in place. A taller body gets narrower: a tall of 1.21 gives a width of
  // about 0.91.
  const body = `<g transform="translate(${128 + x} ${GROUND + y}) rotate(${turn}) skewX(${-lean}) scale(${1 / Math.sqrt(tall)} ${tall}) translate(-128 ${-GROUND})">${drawn}</g>`
  if (!legs) return body
  // Legs and feet share the shift and the turn but not the lean or stretch, so they keep their
  // length. Legs go under the body and feet over it, which takes two groups.
  const moved = `<g transform="translate(${128 + x} ${GROUND + y}) rotate(${turn}) translate(-128 ${-GROUND})">`
  return `${moved}${legs.map(({ leg }) => leg).join('')}</g>${body}${moved}${legs.map(({ foot }) => foot).join('')}</g>`
}
