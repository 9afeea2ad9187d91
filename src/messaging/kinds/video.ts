import type { CarrierRules } from './rules.ts'

export const video: CarrierRules = {
  maxBytes: 80 * 1024 ** 2,
  maxDurationMs: 5 * 60_000,
  label: () => 'Видео',
  line: (_, t) => t('messageKinds.video'),
  fetchedToForward: true,
  takes: ({ videoNote }) => ({ videoNote }),
}
