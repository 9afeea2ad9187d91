/*
 * Sets how voice recordings are limited and labelled, and when they are fetched.
 */
import type { CarrierRules } from './rules.ts'

export const audio: CarrierRules = {
  maxBytes: 15 * 1024 ** 2,
  maxDurationMs: 10 * 60_000,
  label: () => 'Голосовое сообщение',
  line: (_, t) => t('messageKinds.voice'),
  isRecording: true,
  fetchOrder: 1,
  fetchedToForward: false,
}
