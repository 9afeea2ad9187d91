/*
 * Draws outdoor places as SVG strings, laid out around x = 128 with the ground near y = 232. A
 * still layer is a plain string built once when the module loads, and a moving one is a function
 * of time called for each frame. drawingOf in sticker.ts picks a place by name and stacks its
 * behind, the figure and its front in that order. The numbers up and size move and scale the
 * figure, not the place, so a layer has to be drawn to fit the figure they produce.
 */
import { at, box, INK, limb, line, oval, path, round, solid, text, WHITE } from '../shapes.ts'
import { bounce, fade, following, wave } from '../time.ts'
import { flame, type Scene } from './scene.ts'

/**
 * Checked with satisfies and not annotated, so the exact keys survive and SceneName in index.ts is
 * a union of names. An annotation as Record<string, Scene> would widen it to string.
 */
export const outside = {
  car: {
    sits: true,
    // Only the body is inside the bobbing group; the wheels are added outside it and stay on the
    // road. From time 0 to 1 they turn 720 degrees, two whole turns, so the hub line ends at the
    // angle it began with.
    front: (time: number) =>
      at(
        { y: 1.5 * wave(time, 8) },
        solid(
          'M6 190Q8 172 44 170L66 150H190L214 170Q250 172 250 192V226H6Z',
          '#ef4b5b',
          '#b02f45',
          oval(32, 188, 11, 9, '#fff3b0', 0) +
            oval(226, 188, 11, 9, '#fff3b0', 0) +
            box(98, 196, 60, 16, WHITE, 3, 0),
          6,
        ),
      ) +
      [52, 204]
        .map((x) =>
          at(
            { x, y: 226, turn: 720 * time },
            oval(0, 0, 20, 20, '#3f3c58', 5) + oval(0, 0, 9, 9, '#d5dae8', 0) + line('M-8 0H8', 3.5),
          ),
        )
        .join(''),
    up: 34,
  },
  rocket: {
    // The flame shape rises from its origin, so tall: -1 flips the group and the exhaust points
    // down. A negative tall is still drawn, because at drops things by size and there alone.
    // Different late values keep the three jets from flickering in step.
    behind: (time: number) =>
      flame(128, 262, 0.1, time) +
      at(
        { x: 128, y: 226, tall: -1 },
        flame(0, 0, 1.3, time) + flame(-24, 2, 0.7, time, 0.3) + flame(24, 2, 0.7, time, 0.5),
      ),
    front:
      solid(
        'M60 158Q128 186 196 158Q206 206 178 232H78Q50 206 60 158Z',
        '#e7ecf8',
        '#a9b6d3',
        oval(128, 204, 13, 13, '#6fb1ff', 0),
        6,
      ) + path('M58 188L26 240L76 230ZM198 188L230 240L180 230Z', '#ef4b5b', 5),
  },
  boat: {
    sits: true,
    behind:
      line('M128 180V20', 7) +
      solid('M134 28Q196 70 200 130H134Z', WHITE, '#c9d4ea', box(130, 84, 90, 14, '#ef4b5b', 0, 0), 5),
    // The hull is drawn around its own origin, so it rocks about (128, 200). The water is added
    // outside that group to stay level and cover the keel. Its nine swells of 32 run from x = -10
    // to 278, past both sides, and each t mirrors the curve before it, so crests and troughs
    // alternate.
    front: (time: number) =>
      at(
        { x: 128, y: 200, turn: 3 * wave(time) },
        solid(
          'M-110 -24H110Q96 26 62 30H-62Q-96 26 -110 -24Z',
          '#c98b4c',
          '#8a5a2c',
          line('M-104 -6H104', 5, '#8a5a2c'),
          6,
        ),
      ) +
      `<path d="M-10 ${232 + 3 * wave(time)}q16 -14 32 0t32 0t32 0t32 0t32 0t32 0t32 0t32 0t32 0V252H-10Z" fill="#6fc3f0" stroke="${INK}" stroke-width="5" stroke-linejoin="round"/>`,
    up: 22,
  },
  float: {
    sits: true,
    // The water takes a wave shifted by 0.3, so its rise and the tilt of the float do not peak
    // together. It comes last in order to hide the underside.
    front: (time: number) =>
      at(
        { x: 128, y: 208, turn: 4 * wave(time) },
        solid(
          'M-96 -6Q-90 -30 0 -26Q90 -30 96 -6Q90 26 0 28Q-90 26 -96 -6Z',
          '#ff9fcb',
          '#d5669c',
          path('M-60 -40L-36 40H-14L-36 -40ZM20 -40L42 40H64L42 -40Z', WHITE, 0),
          6,
        ),
      ) +
      `<path d="M-6 ${230 + 3 * wave(time, 1, 0.3)}q16 -12 32 0t32 0t32 0t32 0t32 0t32 0t32 0t32 0t12 0V250H-6Z" fill="#6fd0f0" stroke="${INK}" stroke-width="5" stroke-linejoin="round"/>`,
    up: 10,
  },
  skateboard: {
    // Unlike the car's wheels, these sit inside the tilting group: they lean with the board and
    // their own turn is added to its tilt.
    front: (time: number) =>
      at(
        { x: 128, y: 238, turn: 4 * wave(time, 2) },
        solid(
          'M-74 -12Q-62 0 -48 0H48Q62 0 74 -12Q76 -4 68 4Q60 10 48 10H-48Q-60 10 -68 4Q-76 -4 -74 -12Z',
          '#7f6cf0',
          '#5240b8',
          '',
          5,
        ) +
          [-36, 36]
            .map((x) =>
              at({ x, y: 17, turn: 720 * time }, oval(0, 0, 8, 8, '#ffd23e', 4) + line('M-4 0H4', 2.5)),
            )
            .join(''),
      ),
    up: 6,
  },
  scooter: {
    // The frame is stroked twice along the same path, 12 wide in ink and then 5 wide in green,
    // which leaves 3.5 of contour on either side. Both paths must change together.
    front: (time: number) =>
      at(
        { x: 128, y: 236, turn: 2 * wave(time, 4) },
        line('M64 0L78 -86M62 -84H92', 12) +
          line('M64 0L78 -86M62 -84H92', 5, '#57c08a') +
          box(-70, -6, 140, 10, '#57c08a', 5, 5) +
          [-58, 66]
            .map((x) =>
              at(
                { x, y: 10, turn: 720 * time },
                oval(0, 0, 12, 12, '#3f3c58', 5) + line('M-6 0H6', 3, WHITE),
              ),
            )
            .join(''),
      ),
    up: 8,
  },
  wheel: {
    size: 0.72,
    // Four full diameters at 45 degree steps make eight spokes. The legs are drawn first and show
    // through the rim's translucent fill. The negative turn runs anticlockwise, one whole round
    // from time 0 to 1.
    behind: (time: number) =>
      line('M128 128L70 262M128 128L186 262', 14) +
      line('M128 128L70 262M128 128L186 262', 6, '#5b9cf0') +
      at(
        { x: 128, y: 128, turn: -360 * time },
        `<circle r="122" fill="#ffffff55" stroke="${INK}" stroke-width="16"/><circle r="122" fill="none" stroke="#8fd6ff" stroke-width="7"/>` +
          [0, 45, 90, 135].map((turn) => at({ turn }, line('M0 -118V118', 4, '#8fb9de'))).join(''),
      ),
  },
  trampoline: {
    // The mat hangs lowest when bounce is 0: its control point is then at 246, and the curve
    // itself passes through 234, half as far down. At 0.5 the square leaves 6 of the 24, and at 1
    // the top edge is flat at 222. Both edges use the same term, so the mat keeps its thickness.
    front: (time: number) =>
      line('M44 226V246M212 226V246', 8) +
      path(
        `M24 222Q128 ${222 + 24 * (1 - bounce(time, 2)) ** 2} 232 222Q128 ${240 + 24 * (1 - bounce(time, 2)) ** 2} 24 222Z`,
        '#5b9cf0',
        6,
      ),
  },
  swing: {
    behind: (time: number) =>
      at(
        { x: 128, y: -40, turn: 0 * time },
        line('M-66 0V250M66 0V250', 9) + line('M-66 0V250M66 0V250', 3.5, '#e9c08a'),
      ),
    front: box(44, 204, 168, 12, '#c98b4c', 4, 5),
    up: 18,
  },
  grave: {
    size: 0.9,
    behind: solid(
      'M60 236V112Q62 60 128 60Q194 60 196 112V236Z',
      '#b3bccf',
      '#7c87a0',
      at({ x: 128, y: 118 }, text('RIP', 38, '#6d7893', 0)),
      6,
    ),
    front:
      line('M40 236q6 -16 10 0q4 -20 10 0M190 236q6 -16 10 0q4 -20 10 0', 5, '#57a84c') +
      box(30, 232, 196, 11, '#8a5a2c', 5, 5),
  },
  trashcan: {
    sits: true,
    behind: oval(128, 160, 62, 12, '#3f4760', 5),
    front: solid(
      'M64 162Q128 184 192 162L182 236H74Z',
      '#9aa7bd',
      '#68758d',
      line('M92 184L98 226M128 188V228M164 184L158 226', 6, '#68758d'),
      6,
    ),
    up: -16,
  },
  trashlid: {
    sits: true,
    behind: oval(128, 160, 62, 12, '#3f4760', 5),
    // The figure stands between the oval rim in behind and this front wall, so it seems to be
    // inside the can, and the negative up sinks it by 16. The lid bobs straight up and down
    // despite its 34 degree tilt, because at moves before it turns.
    front: (time: number) =>
      solid(
        'M64 162Q128 184 192 162L182 236H74Z',
        '#9aa7bd',
        '#68758d',
        line('M92 184L98 226M128 188V228M164 184L158 226', 6, '#68758d'),
        6,
      ) +
      at(
        { x: 196, y: 130 + 3 * wave(time, 2), turn: 34 },
        box(-50, -5, 100, 11, '#b9c4d6', 5, 5) + line('M-8 -5Q0 -16 8 -5', 5),
      ),
    up: -16,
  },
  campfire: {
    // The fire burns at x = 206, to the right of the middle, so it does not cover the figure. The
    // flames come after the logs to rise in front of them.
    front: (time: number) =>
      at(
        { x: 206, y: 238 },
        line('M-26 2L26 -8M-26 -8L26 2', 13) +
          line('M-26 2L26 -8M-26 -8L26 2', 6, '#a9693a') +
          flame(0, -6, 1.1, time) +
          flame(-12, -4, 0.6, time, 0.4),
      ),
  },
  fire: {
    // The sine of the index gives each flame a height that looks random but is the same in every
    // frame: 1.5 for the first, about 2 for the second, about 1.63 for the third. Math.random
    // would make them jump.
    behind: (time: number) =>
      [20, 62, 104, 150, 194, 236]
        .map((x, index) => flame(x, 240, 1.5 + 0.5 * Math.abs(Math.sin(index * 1.7)), time, index / 5))
        .join(''),
    // Two smaller flames at the sides close the ring in front and leave the middle free for the
    // figure.
    front: (time: number) => flame(30, 242, 1, time, 0.2) + flame(226, 242, 1, time, 0.7),
  },
  glue: {
    // Strands are centred at x = 106 and 150. As bounce goes from 0 to 1 their tips climb from 218
    // to 192 while the feet stay at 238, so they stretch rather than move. The puddle is drawn
    // afterwards and hides where they start.
    front: (time: number) =>
      [-1, 1]
        .map((side) =>
          path(
            `M${128 + side * 22 - 12} 238Q${128 + side * 22 - 4} ${222 - 10 * bounce(time)} ${128 + side * 22} ${218 - 26 * bounce(time)}Q${128 + side * 22 + 4} ${222 - 10 * bounce(time)} ${128 + side * 22 + 12} 238Z`,
            '#fff6d6',
            4,
          ),
        )
        .join('') +
      solid(
        'M24 238Q16 226 60 228H200Q240 226 232 240Q200 252 128 254Q50 254 24 238Z',
        '#fff6d6',
        '#d9c58a',
        '',
        5,
      ),
  },
  cloud: {
    up: 4,
    // The outline is already in scene coordinates, so only y is given and x stays at its default
    // of 0. The drift moves the cloud alone; the figure's own movement comes from its pose.
    front: (time: number) =>
      at(
        { y: 3 * wave(time) },
        solid(
          'M20 238Q-4 222 22 206Q34 186 64 196Q88 176 118 192Q150 174 174 194Q210 184 222 206Q252 220 234 240Q200 254 128 252Q50 254 20 238Z',
          WHITE,
          '#bcd3f2',
          '',
          5,
        ),
      ),
  },
  puddle: {
    // Only one control point of the outline depends on time, so the near edge laps while the far
    // edge holds still.
    front: (time: number) =>
      solid(
        `M24 236Q16 222 60 222H200Q240 222 232 238Q200 ${250 + 2 * wave(time)} 128 250Q50 250 24 236Z`,
        '#7cc8f5',
        '#4b9bd1',
        oval(80, 232, 16, 3, WHITE, 0),
        5,
      ),
  },
  lilypad: {
    // Only the width of the water changes. The pad is kept still so that feet do not slide on it.
    behind: (time: number) =>
      `<ellipse cx="128" cy="238" rx="${128 + 4 * wave(time)}" ry="17" fill="#7fd0ee" stroke="${INK}" stroke-width="5"/>` +
      solid(
        'M20 232Q30 212 128 212Q226 212 236 232Q226 250 128 250L142 236L110 250Q30 248 20 232Z',
        '#57a84c',
        '#35783a',
        '',
        5,
      ),
  },
  web: {
    behind:
      line('M128 -10V240M10 20L246 220M246 20L10 220M0 120H256', 3.5, '#c3cde4') +
      [40, 76, 112]
        .map((r) =>
          line(
            `M128 ${120 - r}Q${128 + r * 0.35} ${120 - r * 0.55} ${128 + r * 0.75} ${120 - r * 0.6}Q${128 + r * 0.68} ${120 - r * 0.1} ${128 + r} 120Q${128 + r * 0.66} ${120 + r * 0.2} ${128 + r * 0.75} ${120 + r * 0.6}Q${128 + r * 0.25} ${120 + r * 0.6} 128 ${120 + r}Q${128 - r * 0.25} ${120 + r * 0.6} ${128 - r * 0.75} ${120 + r * 0.6}Q${128 - r * 0.66} ${120 + r * 0.2} ${128 - r} 120Q${128 - r * 0.68} ${120 - r * 0.1} ${128 - r * 0.75} ${120 - r * 0.6}Q${128 - r * 0.35} ${120 - r * 0.55} 128 ${120 - r}`,
            3,
            '#c3cde4',
          ),
        )
        .join(''),
  },
  rain: {
    behind: (time: number) =>
      solid(
        'M50 22Q30 20 34 0Q40 -20 64 -14Q76 -44 112 -40Q146 -52 164 -26Q196 -34 208 -10Q228 -2 216 18Q206 26 190 24Z',
        '#7f93bf',
        '#566a99',
        '',
        5,
      ) +
      [56, 84, 112, 140, 168, 196]
        .map((x, index) => {
          // Doubling time makes the rain fall twice as fast as the snow's use of plain time would.
          // The uneven steps of 2.3 keep neighbouring drops from coming down as a neat staircase.
          const way = following(time * 2, index * 2.3, 6)
          // A drop goes from y = 34 to 214 while it drifts 8 to the left; halfway, the first is at
          // (52, 124). While way is within 0 and 1, there is at least 1, and at caps it, so drops
          // keep their full size.
          return at(
            { x: x - 8 * way, y: 34 + 180 * way, there: 2 - way },
            line('M3 -11L-3 11', 11) + line('M3 -11L-3 11', 5, '#6cc6ff'),
          )
        })
        .join(''),
  },
  snow: {
    behind: (time: number) =>
      [20, 50, 90, 130, 170, 210, 240]
        .map((x, index) => {
          const way = following(time, index * 2.6, 7)
          // The sway follows the flake's own fall rather than the clock. Doubling fade and letting
          // at cap it at 1 gives full size from a fade of 0.5 upwards, and below 0.025 the flake
          // is left out, which hides its jump back to the top.
          return at(
            { x: x + 8 * wave(way, 1, index / 7), y: -6 + 220 * way, there: 2 * fade(way) },
            oval(0, 0, 7, 7, WHITE, 3),
          )
        })
        .join(''),
    front: solid(
      'M4 240Q30 220 66 230Q110 216 150 230Q200 216 252 240Q128 256 4 240Z',
      WHITE,
      '#c3dcf2',
      '',
      5,
    ),
  },
  moon: {
    size: 0.86,
    // The stars and the crescent are passed as marks, so solid clips them to the disc. Each star
    // starts from a size of 0.6, well above the 0.05 at which at drops a drawing, and fade adds up
    // to 0.3 per unit.
    behind: (time: number) =>
      solid(
        round(128, 110, 122),
        '#2f3a78',
        '#1f2759',
        [
          [40, 70],
          [210, 80],
          [60, 160],
          [196, 168],
          [100, 20],
        ]
          .map(([x, y], index) =>
            at(
              { x: x, y: y, size: 0.6 + 0.3 * fade(following(time, index, 5)) },
              path('M0 -10L3 -3L10 0L3 3L0 10L-3 3L-10 0L-3 -3Z', '#fff3b0', 0),
            ),
          )
          .join('') + path('M190 24A26 26 0 1 0 216 58A22 22 0 0 1 190 24Z', '#ffe066', 0),
      ),
  },
  sunset: {
    size: 0.86,
    behind: solid(
      round(128, 112, 120),
      '#ffb35c',
      '#ff7a6b',
      oval(128, 150, 52, 52, '#fff0a0', 0) +
        path('M0 168H256V260H0Z', '#ff6b7f', 0) +
        line('M90 186H166M104 202H152', 5, '#ffd0a8'),
    ),
  },
  wall: {
    // An opaque front from y = 176 down, so the figure shows only above it. The upright joints are
    // at 40, 120 and 200 in the outer rows and at 80, 160 and 236 in the middle one, which gives
    // the brick pattern.
    front: (time: number) =>
      solid(
        'M-4 176H260V244H-4Z',
        '#d9743f',
        '#a04a1f',
        line(
          'M-4 198H260M-4 220H260M40 176V198M120 176V198M200 176V198M80 198V220M160 198V220M236 198V220M40 220V244M120 220V244M200 220V244',
          4,
          '#a04a1f',
        ),
        6,
      ) + (time < 0 ? '' : ''),
  },
  branch: {
    behind:
      limb('M206 262Q196 120 212 -20', '#a9774a', 26) +
      limb('M204 120Q226 90 256 84', '#a9774a', 10) +
      [
        [252, 78, 40],
        [236, 92, 150],
        [190, 20, -60],
        [222, 10, 40],
      ]
        .map(([x, y, turn]) =>
          at({ x: x, y: y, turn: turn }, path('M0 0Q16 -22 0 -44Q-16 -22 0 0Z', '#6fb58a', 4)),
        )
        .join(''),
  },
  cactus: { behind: limb('M214 238V120M214 180H238V150M214 196H190V164', '#57a84c', 20) },
  beach: {
    // The canopy's origin lies near the top of the pole, so it sways about that point and stays
    // attached. It leans 8 degrees to the left at rest, the way the pole leans, and covers the
    // pole's tip.
    behind: (time: number) =>
      line('M206 236L190 60', 8) +
      at(
        { x: 190, y: 66, turn: -8 + 1.5 * wave(time) },
        solid(
          'M-84 0Q-70 -56 0 -60Q70 -56 84 0Q60 -12 42 0Q20 -12 0 0Q-20 -12 -42 0Q-60 -12 -84 0Z',
          '#ff6b7f',
          '#c93c58',
          path('M-42 0Q-36 -50 0 -60Q36 -50 42 0Q20 -12 0 0Q-20 -12 -42 0Z', WHITE, 0),
          5,
        ),
      ),
    front: solid('M0 240Q60 220 128 230Q200 220 256 240Q128 258 0 240Z', '#ffe0a0', '#e0b060', '', 5),
  },
  burrow: {
    sits: true,
    front: solid(
      'M-6 236Q40 222 84 234Q128 242 172 234Q216 222 262 236V300Q128 314 -6 300Z',
      '#a9693a',
      '#7a4522',
      path(
        'M-10 220H266V246Q236 256 214 246Q190 258 160 248Q128 258 96 248Q64 258 40 246Q18 256 -10 246Z',
        '#6fbf4a',
        0,
      ) +
        oval(30, 276, 11, 7, '#8a5230', 0) +
        oval(226, 280, 13, 8, '#8a5230', 0) +
        path('M178 256Q190 254 198 258Q192 282 188 292Q180 276 178 256Z', '#ff8f2e', 3.5) +
        path('M66 256Q76 254 84 258Q80 276 76 286Q68 274 66 256Z', '#ff8f2e', 3.5) +
        oval(128, 284, 9, 6, '#8a5230', 0),
      6,
    ),
  },
} satisfies Record<string, Scene>
