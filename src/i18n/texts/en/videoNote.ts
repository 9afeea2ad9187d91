/*
 * English wording for recording, sending and playing video messages, including the camera and
 * microphone permission prompt.
 */
import type { Texts } from '../measure.ts'

/**
 * The \n in gesture splits it into two lines; release, swipe up and swipe left must match what the
 * recorder does.
 */
export const videoNote: Texts['videoNote'] = {
  message: 'Video message',
  record: 'Record a video message',
  cancel: 'Cancel video message',
  send: 'Send video message',
  locked: 'Recording locked',
  gesture: 'Release to send\nSwipe up to lock · left to cancel',
  switchHint: 'Tap to switch audio and video. Hold to record.',
  play: 'Play video message with sound',
  pause: 'Pause video message',
  actions: 'Hold to react or open message actions',
  permissionTitle: 'Camera and microphone',
  permission: 'Allow Talvek to use the camera and microphone in device settings.',
  unavailable: 'Camera unavailable',
  sendError: 'Could not send video',
}
