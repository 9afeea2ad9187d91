/*
 * Draws the indoor places and large objects that a sticker's figure can be combined with. A scene
 * is split into behind and front, so that something can be put between the two, as with the dark
 * inside of the box and its front wall. Either part can be a string or a function of time. Unlike
 * the props, these shapes use the coordinates of the whole picture, with most objects balanced
 * around x 128, and small moving pieces are drawn around 0 and then moved into place.
 */
import { at, box, line, oval, path, solid, text, WHITE } from '../shapes.ts'
import { fade, following, wave } from '../time.ts'
import { flame, type Scene } from './scene.ts'

/**
 * The satisfies check at the end tests the entries against Scene but keeps their exact keys, so a
 * misspelt field is an error here and the scene names stay known to the type checker. The numbers
 * in up and size belong to their own scene and need another look when its shapes change.
 */
export const home = {
  box: {
    sits: true,
    behind:
      path('M52 168L36 138L84 150ZM204 168L220 138L172 150Z', '#c48d50', 5) +
      path('M52 168H204V190H52Z', '#8a5a2c', 5),
    front:
      solid('M48 172H208L200 238H56Z', '#dba768', '#ad7738', box(116, 172, 24, 30, '#efcf9c', 0, 0), 6) +
      line('M76 214h20M76 222h14', 4, '#ad7738'),
    up: -8,
  },
  smallBox: {
    front:
      solid('M78 196H178L172 240H84Z', '#dba768', '#ad7738', box(118, 196, 20, 22, '#efcf9c', 0, 0), 6) +
      path('M78 196L56 210L70 216ZM178 196L200 210L186 216Z', '#c48d50', 5) +
      line('M96 204L90 220M160 206L166 222', 4, '#8a5a2c'),
  },
  pizzaBox: {
    sits: true,
    size: 0.8,
    behind: solid(
      'M40 196L50 92H206L216 196Z',
      '#f3e4cf',
      '#cbb08a',
      path('M64 106H194L200 186H56Z', '#e9d3b0', 0),
      6,
    ),
    front: solid(
      'M34 196H222L214 238H42Z',
      '#f3e4cf',
      '#cbb08a',
      at({ x: 128, y: 228 }, text('PIZZA', 30, '#e2424f', 0)),
      6,
    ),
    up: 6,
  },
  bed: {
    sits: true,
    behind:
      solid('M26 236V96Q34 80 44 96V112H212V96Q222 80 230 96V236Z', '#a9693a', '#754220', '', 6) +
      solid('M66 122Q128 106 190 122V176H66Z', WHITE, '#c9d4ea', '', 5),
    front: solid(
      'M34 184Q80 170 128 182Q176 194 222 180V238H34Z',
      '#7f9cf5',
      '#5470cc',
      line('M34 200Q80 186 128 198Q176 210 222 196', 9, '#b9c9fb') +
        oval(70, 222, 5, 5, WHITE, 0) +
        oval(120, 220, 5, 5, WHITE, 0) +
        oval(176, 222, 5, 5, WHITE, 0),
      6,
    ),
    up: -14,
  },
  burrito: {
    sits: true,
    // The blanket is drawn with its foot near 0 and moved to y 238, so the slight stretch, like
    // breathing, lifts the top and leaves the foot nearly in place: at 1.02 a height of 78 becomes
    // 79.56.
    front: (time: number) =>
      at(
        { x: 128, y: 238, tall: 1 + 0.02 * wave(time) },
        solid(
          'M-70 0Q-86 -60 -58 -78Q0 -48 58 -78Q86 -60 70 0Q0 12 -70 0Z',
          '#7f9cf5',
          '#5470cc',
          line('M-58 -66Q0 -36 20 4M-72 -30Q-30 -10 -14 6', 7, '#b9c9fb'),
          6,
        ),
      ),
  },
  bath: {
    sits: true,
    // Rows hold x, y and radius for three bubbles, which are in the part behind so that they rise
    // at the back of the tub.
    behind: (time: number) =>
      [
        [40, 150, 14],
        [216, 146, 12],
        [60, 136, 9],
      ]
        .map(([x, y, size], index) => {
          // The 3 is the number of rows above; a new row needs it raised. At a progress of 1 a
          // bubble is 40 higher than it began, so the first goes from y 150 to 110. The x value
          // doesn't change.
          const way = following(time, index, 3)
          return at({ x, y: y - 40 * way, there: fade(way) }, oval(0, 0, size, size, '#dff4ff', 3))
        })
        .join(''),
    // Foam first, tub second: the ovals reach from about y 162 to 190, and the rim, which covers y
    // 180 to 190, hides their lower edge so that the foam seems to stand inside. Dividing the
    // index by 3 gives neighbours a different shift, so the row ripples instead of moving up and
    // down as one.
    front: (time: number) =>
      [38, 62, 90, 118, 146, 174, 200, 220]
        .map((x, index) => oval(x, 176 + 2 * wave(time, 1, index / 3), 17, 14, WHITE, 4.5))
        .join('') +
      solid(
        'M24 182H232Q230 230 190 236H66Q26 230 24 182Z',
        '#ff9fcb',
        '#cf6a9d',
        box(20, 180, 216, 10, WHITE, 4, 0),
        6,
      ) +
      line('M70 236L60 244M186 236L196 244', 7),
    up: -6,
  },
  pot: {
    sits: true,
    // The surface of the broth and the fire are both in the back part, so the pot's wall can cover
    // them where they overlap. The second and third flames get 0.3 and 0.6 as a last argument,
    // which keeps the three from flickering alike.
    behind: (time: number) =>
      oval(128, 166, 84, 14, '#5c6079', 5) +
      flame(80, 254, 0.7, time) +
      flame(128, 256, 0.8, time, 0.3) +
      flame(176, 254, 0.7, time, 0.6),
    // The handles are painted after the wall, and the bubbles after both, so they show in front of
    // the pot as they leave its edge.
    front: (time: number) =>
      solid('M44 168Q128 190 212 168V214Q208 238 180 238H76Q48 238 44 214Z', '#6a6f92', '#42465f', '', 6) +
      line('M44 184H24V196M212 184H232V196', 9) +
      [64, 100, 150, 188]
        .map((x, index) => {
          // The 4 goes with the four x positions above. The bubbles climb from y 172 to 142 as
          // their progress goes from 0 to 1, and fade sets how visible they are on the way.
          const way = following(time, index, 4)
          return at({ x, y: 172 - 30 * way, there: fade(way) }, oval(0, 0, 6, 6, '#dff4ff', 3))
        })
        .join(''),
    up: -12,
  },
  sofa: {
    sits: true,
    behind: solid(
      'M26 232V126Q30 96 62 98H194Q226 96 230 126V232Z',
      '#ff8a5c',
      '#c95a31',
      line('M128 100V190', 4, '#c95a31'),
      6,
    ),
    front:
      solid('M38 200H218V238H38Z', '#ff9f78', '#d96a3e', '', 5) +
      solid('M10 238V172Q12 152 30 154Q48 154 48 174V238Z', '#ff8a5c', '#c95a31', '', 5) +
      solid('M246 238V172Q244 152 226 154Q208 154 208 174V238Z', '#ff8a5c', '#c95a31', '', 5),
    up: 16,
  },
  throne: {
    size: 0.86,
    behind:
      solid(
        'M44 238V70L64 90L84 44L108 74L128 24L148 74L172 44L192 90L212 70V238Z',
        '#ffcf4a',
        '#cf8f1c',
        solid('M70 230V112H186V230Z', '#c93054', '#8f1c3c'),
        6,
      ) + oval(128, 56, 8, 8, '#ef3f5f', 4),
    front: '',
  },
  soup: {
    sits: true,
    behind: oval(128, 172, 104, 16, '#f5b041', 5),
    // The spoon comes first because the bowl has to hide its lower end; its two lines share one
    // path, the wide one forming the outline. The floating pieces come last and bob by up to 3
    // around y 182 for wave values within 1. Their colours are picked by index from a list of
    // three, so a fourth position needs a fourth colour, or it would get undefined.
    front: (time: number) =>
      line('M196 176L246 104', 15) +
      line('M196 176L246 104', 6, '#c9cfdd') +
      solid(
        'M18 172Q128 196 238 172Q232 236 168 242H88Q24 236 18 172Z',
        '#5b9cf0',
        '#3568b5',
        line('M24 190Q128 212 232 190', 6, WHITE),
        6,
      ) +
      [50, 90, 176]
        .map((x, index) =>
          at(
            { x, y: 182 + 3 * wave(time, 1, index / 3) },
            oval(0, 0, 9, 4.5, ['#ff8f2e', '#6fbf4a', '#ff8f2e'][index], 3),
          ),
        )
        .join(''),
    up: -6,
  },
  cake: {
    sits: true,
    // The candles stand at x 58 and 198, both 70 from the centre line at 128, which leaves the
    // middle free. A flame is nested in its candle's group, so its y of -28 is counted from 168
    // and puts it at 140. Its foot lies near its own zero, so the flicker stretches it upwards.
    // The colour list needs one entry for each position.
    front: (time: number) =>
      solid(
        'M40 176Q128 196 216 176V242Q128 256 40 242Z',
        '#fff0dc',
        '#dfb48c',
        path(
          'M36 170H220V196Q204 214 190 196Q176 214 160 198Q144 216 128 200Q112 216 96 198Q80 214 66 196Q52 214 36 196Z',
          '#ff8fb0',
          0,
        ) + path('M36 224H220V234H36Z', '#ff8fb0', 0),
        6,
      ) +
      [58, 198]
        .map((x, index) =>
          at(
            { x, y: 168 },
            box(-5, -26, 10, 30, ['#6fb1ff', '#ffd23e'][index], 2, 4) +
              at(
                { y: -28, tall: 1 + 0.2 * wave(time, 5, index / 2) },
                path('M0 -18Q11 -4 0 2Q-11 -4 0 -18Z', '#ffb52e', 3.5),
              ),
          ),
        )
        .join(''),
  },
  clothesline: {
    // The rope's ends are fixed past both sides of the picture, and just the control point of the
    // curve moves, between y 63 and 69 for wave values within 1. A quadratic curve follows its
    // control point by half at the middle, so the rope itself shifts about 1.5 there, little
    // enough for the fixed pegs to keep covering it. The sock hangs inside the peg's group and
    // swings around (238, 52). Its shapes repeat those of the sock in the props, so edit both.
    front: (time: number) =>
      line(`M-30 44Q128 ${66 + 3 * wave(time)} 290 40`, 5) +
      [92, 164].map((x) => box(x - 6, 42, 12, 26, '#e9a860', 3, 4)).join('') +
      at(
        { x: 238, y: 52, turn: 6 * wave(time) },
        box(-6, -8, 12, 22, '#e9a860', 3, 4) +
          at(
            { y: 42, size: 1.1 },
            path('M-10 -30H12V4Q12 14 2 18L-18 26Q-30 26 -26 12L-10 2Z', '#7fd0c0', 4.5) +
              line('M-10 -22H12M-10 -14H12', 4, WHITE),
          ),
      ),
  },
  flowerpot: {
    sits: true,
    front:
      solid('M66 178H190L174 240H82Z', '#d9743f', '#a04a1f', '', 6) +
      box(56, 166, 144, 20, '#e88a55', 5, 5.5),
    up: -8,
  },
  cup: {
    sits: true,
    behind: oval(128, 150, 74, 12, '#5c3423', 5),
    // The handle is a wide line with a narrower white one on the same path, and the cup's body is
    // painted over its ends. The heart is drawn around 0 and moved to (128, 202), so it pulses in
    // place between 0.95 and 1.05 for wave values within 1.
    front: (time: number) =>
      line('M200 172Q238 172 230 204Q222 220 190 214', 18) +
      line('M200 172Q238 172 230 204Q222 220 190 214', 8, WHITE) +
      solid(
        'M54 152Q128 172 202 152L192 226Q188 240 172 240H84Q68 240 64 226Z',
        WHITE,
        '#c3cde4',
        at(
          { x: 128, y: 202, size: 1 + 0.05 * wave(time, 2) },
          path('M0 18C-33 -4 -20 -26 0 -10C20 -26 33 -4 0 18Z', '#ff5d7a', 0),
        ),
        6,
      ),
    up: 2,
  },
  blender: {
    sits: true,
    front:
      solid('M58 106H198L182 208H74Z', '#cfeeff77', '#9fcde633', '', 6) +
      solid('M72 208H184L196 242H60Z', '#6a6f92', '#42465f', oval(128, 226, 7, 7, '#ff5d6c', 0), 5),
    up: 26,
  },
  toilet: {
    sits: true,
    behind: solid('M70 60H186V160H70Z', WHITE, '#c3cde4', line('M160 82H174', 6), 6),
    front:
      solid('M60 186H196Q196 226 160 230V244H96V230Q60 226 60 186Z', WHITE, '#c3cde4', '', 6) +
      oval(128, 186, 70, 11, WHITE, 5),
    up: 30,
  },
  tv: {
    size: 0.7,
    // The flicker switches between two blues without a blend. Time is cut into eighths and odd
    // ones get the darker blue: 0.1 gives 0 and the light one, 0.2 gives 1 and the dark one. An
    // even count of steps keeps the colours alternating when time starts again from 0.
    behind: (time: number) =>
      line('M104 30L128 62L156 24', 6) +
      solid(
        'M18 62H238V206H18Z',
        '#a9693a',
        '#754220',
        box(34, 78, 160, 112, Math.floor(time * 8) % 2 ? '#bfe6ff' : '#d9f1ff', 12, 0) +
          oval(216, 100, 8, 8, '#ffd23e', 0) +
          oval(216, 126, 8, 8, '#ffd23e', 0),
        6,
      ),
  },
  cage: {
    size: 0.9,
    front:
      [40, 74, 108, 148, 182, 216]
        .map((x) => line(`M${x} 20V238`, 11) + line(`M${x} 20V238`, 4.5, '#a9b3cc'))
        .join('') +
      box(24, 8, 208, 14, '#8a90ae', 5, 5) +
      box(24, 232, 208, 14, '#8a90ae', 5, 5),
  },
  window: {
    size: 0.86,
    behind:
      solid(
        'M30 10H226V196H30Z',
        '#9fd8ff',
        '#6fb0e6',
        oval(90, 60, 26, 12, WHITE, 0) + oval(112, 52, 20, 14, WHITE, 0),
        8,
      ) +
      line('M128 10V196M30 104H226', 7) +
      box(18, 194, 220, 12, WHITE, 4, 5),
  },
  door: {
    size: 0.72,
    behind: solid(
      'M66 8H190V238H66Z',
      '#c98b4c',
      '#8a5a2c',
      box(84, 30, 88, 70, '#dba768', 4, 0) + box(84, 122, 88, 92, '#dba768', 4, 0),
      6,
    ),
    front: '',
  },
  jar: {
    size: 0.74,
    sits: true,
    front:
      solid(
        'M56 70Q40 84 42 108V222Q44 240 62 240H194Q212 240 214 222V108Q216 84 200 70Z',
        '#dff4ff55',
        '#b9dcf033',
        line('M62 110V190', 8, WHITE),
        6,
      ) + box(50, 48, 156, 24, '#ffd23e', 6, 5.5),
  },
  plate: {
    sits: true,
    front: solid(
      'M10 234Q20 250 128 250Q236 250 246 234Q200 226 128 226Q56 226 10 234Z',
      WHITE,
      '#c3cde4',
      '',
      5,
    ),
  },
} satisfies Record<string, Scene>
