/*
 * Limits and labels videos, and keeps the video note marker of a received one.
 */
import type { CarrierRules } from './rules.ts'

export const video: CarrierRules = {
  maxBytes: 80 * 1024 ** 2,
  maxDurationMs: 5 * 60_000,
  label: () => 'Видео',
  line: (_, t) => t('messageKinds.video'),
  fetchOrder: 2,
  fetchedToForward: true,
  takes: ({ videoNote }) => ({ videoNote }),
}
