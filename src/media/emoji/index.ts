export { AnimatedEmoji } from './AnimatedEmoji.tsx'
export { standaloneEmoji } from './keys.ts'
