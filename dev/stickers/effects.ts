// What feelings look like in the air around somebody. (0, 0) is the top of the head.
import { at, box, INK, line, oval, path, text, WHITE } from './shapes.ts'
import { bounce, fade, following, wave } from './time.ts'

/**
 * Centred near (0, 0), so that a change of size doesn't shift it. faces.ts has its own copy for
 * the heart eyes, which an edit here doesn't reach.
 */
const heart = 'M0 12C-22 -3 -12 -17 0 -7C12 -17 22 -3 0 12Z'
const spark = 'M0 -14Q2 -3 13 0Q2 3 0 14Q-2 3 -13 0Q-2 -3 0 -14Z'

/**
 * Drawings float up on both sides of the head, each at its own stage of the same climb. With the
 * default height, a way of 0 means y = 40 at size 0.6, and a way of 1 means y = -36 at size 1.2.
 */
const rising = (time: number, count: number, draw: (index: number) => string, spread = 66, height = 76) =>
  Array.from({ length: count }, (_, index) => {
    const way = following(time, index, count)
    // Even ones go left, odd ones right.
    const side = index % 2 ? 1 : -1
    // The scatter is worked out from the index, not drawn at random, so an item keeps its column
    // from frame to frame. With a spread of 66, index 0 stands 49.5 from the middle and index 1
    // about 56.8, before the sway. The opacity is capped at 1.
    return at(
      {
        x: side * (spread * (0.75 + 0.3 * ((index * 0.37) % 1))) + 7 * wave(way),
        y: 40 - height * way,
        size: 0.6 + 0.6 * way,
        there: Math.min(1, 2.4 * fade(way)),
      },
      draw(index),
    )
  }).join('')

/**
 * There are six places, so a larger count in twinkling still shows only six drawings.
 */
const spots = [
  [-78, 6],
  [76, -4],
  [-60, -32],
  [58, -36],
  [-86, 58],
  [88, 62],
] as const
/**
 * The places stay put and only the size changes. Doubling the index makes neighbours in the list
 * light up out of turn: for a count of 5 the steps 0, 2, 4, 6, 8 leave the remainders 0, 2, 4, 1,
 * 3. An even count would leave the same remainder twice.
 */
const twinkling = (time: number, count: number, draw: (index: number) => string) =>
  spots
    .slice(0, count)
    .map(([x, y], index) =>
      at({ x, y, size: 0.3 + 0.95 * fade(following(time, index * 2, count)) }, draw(index)),
    )
    .join('')

/**
 * satisfies checks the signature of the entries yet keeps their names, from which EffectName is
 * built. A new entry is therefore a valid effect name at once.
 */
export const effects = {
  // Colour and side both depend on whether the index is odd, so the left hearts are the darker
  // ones and the right hearts the lighter ones.
  hearts: (time) => rising(time, 5, (index) => path(heart, ['#ff4b6e', '#ff7fa5'][index % 2], 4)),
  // The 1.7 multiplies the size that rising gives, so these grow from about 1.02 to 2.04.
  bigHearts: (time) => rising(time, 4, () => at({ size: 1.7 }, path(heart, '#ff4b6e', 3)), 70, 90),
  sparkles: (time) => twinkling(time, 5, () => path(spark, '#ffd23e', 3.5)),
  stars: (time) =>
    [0, 1, 2, 3]
      .map((index) => {
        // The stars run on a flat ellipse, a quarter of a turn apart, and make one full turn as
        // time goes from 0 to 1, so the loop closes. At time 0, star 1 is at the front, at y = 5
        // with size 1.05, and star 3 at the back, at y = -21 with size 0.65.
        const turn = 2 * Math.PI * (time + index / 4)
        return at(
          { x: 58 * Math.cos(turn), y: -8 + 13 * Math.sin(turn), size: 0.85 + 0.2 * Math.sin(turn) },
          path('M0 -13L4 -4L13 -4L6 2L9 12L0 6L-9 12L-6 2L-13 -4L-4 -4Z', '#ffd23e', 3.5),
        )
      })
      .join(''),
  birds: (time) =>
    [0, 1, 2]
      .map((index) => {
        // The bird is drawn facing right. While the sine is above 0 its x falls, which means it
        // flies left, so it is mirrored to look where it goes.
        const turn = 2 * Math.PI * (time + index / 3)
        return at(
          { x: 62 * Math.cos(turn), y: -8 + 13 * Math.sin(turn), wide: Math.sin(turn) > 0 ? -1 : 1 },
          path('M-12 2Q-10 -10 2 -9L13 -3L4 2Q0 10 -12 2Z', '#ffd93b', 3.5) + oval(1, -4, 1.6, 1.8, INK, 0),
        )
      })
      .join(''),
  zzz: (time) =>
    [0, 1, 2]
      .map((index) => {
        // From the start to the end of its way a letter goes from 46, 12 to 112, -72 and grows
        // from half size to 1.1.
        const way = following(time, index, 3)
        return at(
          {
            x: 46 + 66 * way,
            y: 12 - 84 * way,
            turn: -12 + 20 * wave(way),
            size: 0.5 + 0.6 * way,
            there: 2.4 * fade(way),
          },
          text('Z', 32, '#8aa5ff', 7),
        )
      })
      .join(''),
  sweat: (time) =>
    [0, 1]
      .map((index) => {
        // The two drops, left for index 0 and right for index 1, are half a cycle apart.
        const way = following(time, index, 2)
        return at(
          { x: index ? 62 : -62, y: 14 + 46 * way, there: 2 * fade(way) },
          path('M0 -12Q11 2 0 9Q-11 2 0 -12Z', '#7cd0ff', 3.5),
        )
      })
      .join(''),
  drop: (time) => at({ x: 58, y: 16 + 7 * time }, path('M0 -20Q18 4 0 15Q-18 4 0 -20Z', '#7cd0ff', 4)),
  // The mark is drawn twice, 12 wide and then 6 wide in red, which leaves a border of 3 on both
  // sides. Both strokes need the same path. shock and stink get their borders in this way too.
  anger: (time) =>
    at(
      { x: 58, y: 0, size: 1 + 0.16 * wave(time, 3) },
      line('M-15 -5Q-5 -5 -5 -15M5 -15Q5 -5 15 -5M15 5Q5 5 5 15M-5 15Q-5 5 -15 5', 12) +
        line('M-15 -5Q-5 -5 -5 -15M5 -15Q5 -5 15 -5M15 5Q5 5 5 15M-5 15Q-5 5 -15 5', 6, '#ef3f4f'),
    ),
  steam: (time) =>
    [-1, 1]
      .map((side) =>
        [0, 1]
          .map((index) => {
            // Doubling the time gives two puffs for each place in a loop. The opacity starts at
            // 1.3 and falls below 1 only after 0.3 of the way, so a puff is solid at first and
            // thins out to 0.3.
            const way = following(time * 2, index, 2)
            return at(
              { x: side * (64 + 34 * way), y: 26 - 18 * way, size: 0.5 + 0.7 * way, there: 1.3 - way },
              path('M-14 6Q-22 -4 -10 -8Q-6 -18 6 -12Q18 -14 16 0Q18 10 4 9Q-8 13 -14 6Z', WHITE, 4),
            )
          })
          .join(''),
      )
      .join(''),
  // Shape goes by twos and colour by threes, so the four notes all differ: the last has the colour
  // of the first, but the other shape.
  notes: (time) =>
    rising(time, 4, (index) =>
      path(
        index % 2
          ? 'M-4 10Q-12 9 -12 14Q-10 20 -3 17Q0 15 0 11V-12L12 -15V4Q4 3 4 8Q6 14 13 11Q16 9 16 5V-24L-4 -19Z'
          : 'M-2 8Q-11 7 -11 13Q-9 19 -1 16Q2 14 2 10V-12Q10 -10 9 0Q16 -12 2 -21H-2Z',
        ['#7f6cf0', '#ff5d8f', '#22b8a6'][index % 3],
        3.5,
      ),
    ),
  // Height and size use the same wave, so a mark is largest when it is lowest.
  question: (time) =>
    [
      [-62, -2, -14],
      [64, -10, 14],
      [6, -40, 2],
    ]
      .map(([x, y, turn], index) =>
        at(
          { x, y: y + 4 * wave(time, 1, index / 3), turn, size: 0.85 + 0.15 * wave(time, 1, index / 3) },
          text('?', index === 2 ? 46 : 36, '#ffd23e', 8),
        ),
      )
      .join(''),
  exclaim: (time) =>
    at(
      { x: 62, y: 4 - 5 * bounce(time, 3), turn: 12, size: 1 + 0.12 * wave(time, 3) },
      path('M-11 -46Q0 -54 11 -46L6 2H-6Z', '#ff4b5b', 5) + oval(0, 17, 8, 8, '#ff4b5b', 5),
    ),
  // The rays stand 72 to 92 away from a centre at y = 40, inside the head, and are fanned out by
  // turning them around it in steps of 30 degrees.
  shock: () =>
    [-60, -30, 0, 30, 60]
      .map((turn) => at({ turn, y: 40 }, line('M0 -72V-92', 12) + line('M0 -72V-92', 5, '#ffd23e')))
      .join(''),
  confetti: (time) =>
    Array.from({ length: 14 }, (_, index) => {
      // Since 5 and 14 share no factor, the steps leave fourteen different remainders and the
      // pieces don't fall in rows. The columns work alike: 61 times the index, wrapped at 216,
      // gives index 4 the place -80.
      const way = following(time, index * 5, 14)
      return at(
        {
          x: -108 + ((index * 61) % 216) + 8 * wave(way, 2),
          y: -60 + 210 * way,
          turn: 500 * way,
          there: 2.4 * fade(way),
        },
        box(-5, -3.5, 10, 7, ['#ff5d6c', '#ffd23e', '#5b9cf0', '#57c08a', '#a78bff'][index % 5], 1, 2.5),
      )
    }).join(''),
  money: (time) =>
    Array.from({ length: 7 }, (_, index) => {
      // Steps of 3 out of 7 keep the notes from falling in order. Unlike confetti they rock by up
      // to 24 times the wave instead of spinning.
      const way = following(time, index * 3, 7)
      return at(
        {
          x: -100 + ((index * 83) % 200),
          y: -50 + 210 * way,
          turn: 24 * wave(way, 2, index / 3),
          there: 2.4 * fade(way),
        },
        box(-19, -10, 38, 20, '#7fd08a', 2, 3.5) + oval(0, 0, 6, 6, '#4b9c5a', 0),
      )
    }).join(''),
  stink: (time) =>
    [-56, 0, 56]
      .map((x, index) =>
        at(
          { x, y: -8 - 6 * wave(time, 1, index / 3), there: 0.95 },
          line('M0 16Q-9 8 0 0T0 -18', 10) + line('M0 16Q-9 8 0 0T0 -18', 4, '#9ccf4b'),
        ),
      )
      .join(''),
  /** From the eyes, in two fountains. */
  tears: (time) =>
    [-1, 1]
      .map((side) =>
        [0, 1, 2, 3]
          .map((index) => {
            // The fade term lifts the drop and the squared term pulls it down, adding 17.5 halfway
            // and 70 at the end, so the fall gains speed. The tilt shrinks to 0 as the drop gets
            // farther out.
            const way = following(time * 2, index, 4)
            return at(
              {
                x: side * (34 + 62 * way),
                y: 2 - 40 * fade(way) + 70 * way * way,
                turn: side * -50 * (1 - way),
                there: 1.5 - way,
              },
              path('M0 -13Q12 2 0 10Q-12 2 0 -13Z', '#6cc6ff', 4),
            )
          })
          .join(''),
      )
      .join(''),
  gloom: () =>
    [-42, -26, -10, 6, 22, 38]
      .map((x, index) => line(`M${x} -26V${2 + (index % 2) * 9}`, 4.5, '#6f7fb5'))
      .join(''),
  cold: (time) =>
    [-1, 1]
      .map((side) =>
        at({ x: side * (82 + 3 * wave(time, 7)), y: 70 }, line('M0 -22L6 -12L0 -2L6 8L0 18', 5, '#6fb1ff')),
      )
      .join(''),
  bulb: (time) =>
    at(
      { y: -46 + 4 * wave(time, 2), size: 1 + 0.07 * wave(time, 3) },
      line('M-26 -10L-36 -14M26 -10L36 -14M0 -34V-44', 5, '#ffb52e') +
        path('M-8 12Q-8 4 -14 -4A19 19 0 1 1 14 -4Q8 4 8 12Z', '#ffe66b', 4.5) +
        box(-8, 12, 16, 10, '#a9b3cc', 3, 4),
    ),
  // The two small bubbles stay still and only the cloud breathes, so the trail remains tied to the
  // head.
  thought: (time) =>
    oval(44, 0, 5, 5, WHITE, 4) +
    oval(56, -16, 8, 8, WHITE, 4) +
    at(
      { x: 82, y: -50, size: 1 + 0.03 * wave(time, 2) },
      path(
        'M-30 14Q-46 4 -32 -10Q-30 -28 -8 -24Q8 -38 22 -22Q42 -20 34 0Q38 18 16 16Q0 26 -12 16Q-24 22 -30 14Z',
        WHITE,
        4.5,
      ) + at({ x: 2, y: 8 }, text('?', 36, '#7f6cf0', 0)),
    ),
  // Math.max cuts off the lower half of the wave: a dot hops up from its resting height and never
  // sinks below it. The phase shift makes the three hop one after another.
  dots: (time) =>
    at(
      { x: 66, y: -16 },
      path(
        'M-34 -18Q-34 -28 -24 -28H26Q36 -28 36 -18V4Q36 14 26 14H-10L-26 28L-22 14Q-34 14 -34 4Z',
        WHITE,
        4.5,
      ) +
        [-16, 0, 16]
          .map((x, index) => oval(x, -7 - 6 * Math.max(0, wave(time, 1, index / 5)), 5, 5, INK, 0))
          .join(''),
    ),
  speed: (time) =>
    [20, 66, 112, 150]
      .map((y, index) => {
        // The streaks move left and shorten, from a length of 34 to 24. Steps of 1.7 out of 4 keep
        // the four at uneven stages.
        const way = following(time * 3, index * 1.7, 4)
        return line(`M${-82 - 50 * way} ${y}h${-34 + 10 * way}`, 6, '#a9b9d6')
      })
      .join(''),
  dust: (time) =>
    [-1, 1]
      .map((side) =>
        [0, 1]
          .map((index) => {
            // The clouds start low, at y = 172 below the top of the head, and spread sideways much
            // more than they rise.
            const way = following(time * 2, index, 2)
            return at(
              { x: side * (40 + 50 * way), y: 172 - 10 * way, size: 0.5 + 0.6 * way, there: 1.2 - way },
              path('M-14 6Q-22 -4 -10 -8Q-6 -18 6 -12Q18 -14 16 0Q18 10 4 9Q-8 13 -14 6Z', '#f0e6d8', 4),
            )
          })
          .join(''),
      )
      .join(''),
  // The radius is 7, 10 or 13. Sizes go by threes and sides by twos, so six bubbles put one of
  // each size on both sides.
  bubbles: (time) =>
    rising(
      time,
      6,
      (index) =>
        oval(0, 0, 7 + (index % 3) * 3, 7 + (index % 3) * 3, '#d9f3ff', 3) + oval(-3, -3, 2, 2, WHITE, 0),
      70,
      100,
    ),
  // Time is cut into eighths, two on and two off: the bolts show from 0 to 0.25 and from 0.5 to
  // 0.75. At 0.3 the step is 2, so nothing is drawn.
  lightning: (time) =>
    Math.floor(time * 8) % 4 < 2
      ? [-1, 1]
          .map((side) =>
            at(
              { x: side * 76, y: -10, wide: side },
              path('M8 -36L-12 4H2L-8 38L20 -8H4L16 -36Z', '#ffd23e', 4.5),
            ),
          )
          .join('')
      : '',
  // Ten rays stand 36 degrees apart and turn by just 36 degrees in a loop. At the end each lies
  // where its neighbour began, so the jump back can't be seen. A change in the number of rays
  // needs both angles changed.
  halo: (time) =>
    Array.from({ length: 10 }, (_, index) =>
      at({ y: 76, turn: index * 36 + 36 * time }, path('M-12 -110L0 -146L12 -110Z', '#ffe88a', 0)),
    ).join(''),
  petals: (time) =>
    Array.from({ length: 9 }, (_, index) => {
      // Steps of 4 out of 9 visit nine different stages, so the petals are spread over the whole
      // fall.
      const way = following(time, index * 4, 9)
      return at(
        {
          x: -104 + ((index * 71) % 208) + 16 * wave(way),
          y: -50 + 210 * way,
          turn: 300 * way,
          there: 2.4 * fade(way),
        },
        path('M0 -8Q9 0 0 9Q-9 0 0 -8Z', '#ff9fc4', 3),
      )
    }).join(''),
  leaves: (time) =>
    Array.from({ length: 6 }, (_, index) => {
      const way = following(time, index * 2.6, 6)
      return at(
        {
          x: -100 + ((index * 83) % 200) + 18 * wave(way),
          y: -46 + 210 * way,
          turn: 200 * way,
          there: 2.4 * fade(way),
        },
        path('M0 -16Q11 0 0 16Q-11 0 0 -16Z', '#7cc48f', 3.5),
      )
    }).join(''),
  // The bands are 9.5 wide but only 9 apart, so they overlap by half a unit and leave no gaps.
  // They are whole circles, and need the figure in front of them.
  rainbow: () =>
    ['#ff5d6c', '#ffb52e', '#ffe066', '#57c08a', '#5b9cf0', '#a78bff']
      .map(
        (colour, index) =>
          `<circle cy="84" r="${124 - index * 9}" fill="none" stroke="${colour}" stroke-width="9.5"/>`,
      )
      .join(''),
  crumbs: (time) =>
    [0, 1, 2, 3, 4, 5]
      .map((index) => {
        // Crumbs leave both sides of the mouth in turn. The squared term makes them drop faster
        // the farther they get.
        const way = following(time * 2, index, 6)
        return at(
          {
            x: (index % 2 ? 1 : -1) * (16 + 34 * way),
            y: 96 + 50 * way * way - 14 * fade(way),
            there: 1.3 - way,
          },
          oval(0, 0, 3.6, 3, '#e0a860', 2),
        )
      })
      .join(''),
  ring: (time) =>
    [-1, 1]
      .map((side) =>
        at(
          { x: side * (72 + 4 * wave(time, 6)), y: 40, wide: side },
          line('M0 -16Q9 0 0 16M12 -24Q26 0 12 24', 5.5, '#ff9038'),
        ),
      )
      .join(''),
  // The remainder brings time 1 back to the start of the way, and the opacity never exceeds 0.9,
  // so the soul stays slightly see-through.
  soul: (time) => {
    const way = (time * 1.0) % 1
    return at(
      { x: 34 + 12 * wave(way), y: -10 - 46 * way, there: 0.9 * Math.min(1, 3 * fade(way)) },
      path('M-20 30Q-24 -20 2 -22Q26 -20 22 26Q14 18 8 28Q0 18 -6 28Q-12 20 -20 30Z', '#eef3ff', 4) +
        oval(-6, -4, 3, 4, INK, 0) +
        oval(8, -4, 3, 4, INK, 0) +
        oval(1, 8, 4, 5, INK, 0),
    )
  },
} satisfies Record<string, (time: number) => string>

/**
 * Taken from the keys above, so a misspelt name in backdrops fails to compile.
 */
export type EffectName = keyof typeof effects
/** They lie behind whoever feels them. */
export const backdrops: ReadonlySet<EffectName> = new Set<EffectName>(['halo', 'rainbow', 'speed'])
