// Somebody from Naples, with everything that goes with it.
import { pizza } from '../characters/index.ts'
import { at, oval } from '../shapes.ts'
import { bounce } from '../time.ts'
import { numbered } from './pack.ts'

/**
 * Lists the pizza's stickers and passes them to `numbered`, which derives file, id and search
 * words from the folder, the title and the position. Chef kiss stands third, so it is file 03 and
 * `motion-pizza-03`; new stickers belong at the end if the existing names are to stay. `pixels` is
 * left out, which gives 256, and without `withWords` everything lands in a single plain pack. Most
 * entries only combine a pose with props, and a few add a function for their own motion.
 */
export const pizzaPack = numbered({
  title: 'Pizza',
  emoji: '🍕',
  who: pizza,
  folder: 'pizza',
  stickers: [
    { name: 'Hello wave', search: 'hi greet', pose: 'wave', air: 'sparkles' },
    { name: 'Sleep', search: 'night tired', pose: 'sleep', wears: 'nightcap', air: 'zzz' },
    { name: 'Chef kiss', search: 'perfect delicious love', pose: 'kiss', wears: 'chefHat', air: 'hearts' },
    {
      name: 'Laugh',
      search: 'funny lol',
      pose: 'laugh',
      // Three tomatoes at x 70, 128 and 186 are juggled in front. Adding the index to the bounce
      // count gives them 2, 3 and 4 bounces, so they do not rise in step. A bounce of 1 lifts one
      // from y 60 to 14. The highlight is drawn after the red and inside the same `at`, so it
      // turns and travels with its tomato.
      front: (time) =>
        [0, 1, 2]
          .map((index) =>
            at(
              { x: 70 + 58 * index, y: 60 - 46 * bounce(time, 2 + index), turn: 200 * time },
              oval(0, 0, 13, 12, '#d8412f', 4) + oval(-4, -3, 3, 2.4, '#f58a6b', 0),
            ),
          )
          .join(''),
    },
    { name: 'Cry', search: 'sad tears onion', pose: 'cry', beside: 'onion', air: 'tears' },
    { name: 'Pizza box', search: 'home cosy delivery', pose: 'hug', scene: 'pizzaBox', eyes: 'happy' },
    {
      name: 'Too hot',
      search: 'heat summer melt',
      pose: 'melt',
      air: 'sweat',
      scene: 'sunset',
      wears: 'icepack',
    },
    { name: 'Angry oven', search: 'mad rage', pose: 'rage', scene: 'fire', air: 'steam' },
    {
      name: 'Delivery',
      search: 'food coming soon scooter',
      pose: 'steer',
      scene: 'scooter',
      wears: 'cap',
      air: 'speed',
    },
    {
      name: 'Extra cheese',
      search: 'yes more hungry',
      pose: 'show',
      carries: 'cheese',
      eyes: 'star',
      // Both arms are brought to the front for the cheese. The function ignores time, so their
      // place is the same in every frame.
      moves: () => ({ right: ['front', 14, -4], left: ['front', 14, -4] }),
    },
    {
      name: 'Hot pepper',
      search: 'spicy',
      pose: 'panic',
      holdsLeft: 'pepper',
      air: ['steam', 'sweat'],
      // The pepper is in `holdsLeft`, so it is the left arm that gets a place of its own.
      moves: () => ({ left: ['out', 4, -12] }),
      mouth: 'scream',
    },
    { name: 'Opera', search: 'sing song', pose: 'sing', scene: 'stage', air: 'notes' },
    { name: 'Love you', search: 'heart kiss', pose: 'love', air: 'hearts' },
    { name: 'Red wine', search: 'cheers evening date', pose: 'sip', holds: 'wine', wears: 'scarf' },
    { name: 'Gondola', search: 'holiday travel venice', pose: 'steer', scene: 'boat', air: 'notes' },
    { name: 'Dance', search: 'party happy', pose: 'dance', wears: 'sunglasses', air: 'notes' },
    { name: 'Mamma mia', search: 'shock what no', pose: 'panic', air: 'exclaim' },
    { name: 'Thank you', search: 'thanks grateful bow', pose: 'bow', wears: 'topHat', air: 'sparkles' },
    { name: 'Goal', search: 'football win joy', pose: 'hop', beside: 'ball', air: 'confetti' },
    {
      name: 'Birthday',
      search: 'party celebrate cake',
      pose: 'hold',
      carries: 'cake',
      wears: 'partyHat',
      eyes: 'happy',
      air: 'confetti',
    },
    { name: 'Perfect', search: 'okay yes agree thumbs', pose: 'thumb', air: 'sparkles' },
    {
      name: 'Rose for you',
      search: 'love date romance',
      pose: 'shy',
      holds: 'rose',
      // Only the right arm is set here; the left one is not mentioned and is left to the pose.
      moves: () => ({ right: ['out', 0, -10] }),
      air: 'hearts',
    },
    { name: 'No no no', search: 'not nope stop', pose: 'no', brows: 'angry' },
    {
      name: 'Fight pineapple',
      search: 'angry never hawaii box',
      pose: 'punch',
      beside: 'pineapple',
      air: 'anger',
    },
  ],
})
