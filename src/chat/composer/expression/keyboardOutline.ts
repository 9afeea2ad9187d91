import type { IconDrawing } from '../../../ui/index.ts'

/** Ionicons have a telephone's keys only. */
export const keyboardOutline: IconDrawing = `<svg viewBox="0 0 512 512"><g fill="none" stroke="currentColor" stroke-width="32" stroke-linecap="round" stroke-linejoin="round"><rect x="40" y="112" width="432" height="288" rx="56"/><path d="M128 200h.1M213 200h.1M299 200h.1M384 200h.1M128 264h.1M213 264h.1M299 264h.1M384 264h.1" stroke-width="40"/><path d="M176 328h160"/></g></svg>`
