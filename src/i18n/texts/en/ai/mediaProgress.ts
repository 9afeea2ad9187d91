/*
 * Gives the English progress messages of a video job.
 */
import type { AiTexts } from '../../measure.ts'

/**
 * accepted already says "in seconds", so {{durations}} is to be filled without units.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'Waiting for generation to finish.',
  delivering: 'Saving the video in chat.',
  retrying: 'Checking the existing video job. No new generation is being started.',
  accepted:
    'Job accepted: {{model}}. Videos: {{count}}; durations in seconds: {{durations}}. The result is not ready yet — waiting for completion.',
}
