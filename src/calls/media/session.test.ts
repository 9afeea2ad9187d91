/*
 * Opens media sessions on fake devices and checks what becomes of the microphone and the picture
 * when a call ends early, when a session is closed, and when a device refuses. Every test makes
 * its own set-up; its isCurrent flag plays the part of the call, and callEnds switches it off.
 */
import { expect, test, vi } from 'vitest'

import type { CallMediaKind } from '../types.ts'
import { createCallMedia, type CallDevices } from './session.ts'
import { getCallVideoStream } from './streams.ts'

function setUp(mediaKind: CallMediaKind = 'audio', devices: Partial<CallDevices> = {}) {
  // Has just what the tests look at: enabled shows the muting, stop shows that the device was
  // given back.
  const microphone = { kind: 'audio', enabled: true, stop: vi.fn<() => void>() }
  const stream = {
    getTracks: () => [microphone],
    getAudioTracks: () => [microphone],
    getVideoTracks: () => [],
  }
  // Each report about the own picture in order: a key when it appears, null when it goes.
  const shown: (string | null)[] = []
  let isCurrent = true
  const open = createCallMedia(
    {
      available: () => true,
      permit: async () => {},
      capture: async () => stream as unknown as MediaStream,
      // Just enough of a connection to be opened and closed; nothing is negotiated over it.
      connect: () =>
        ({ addTrack() {}, close() {}, signalingState: 'stable' }) as unknown as RTCPeerConnection,
      inShell: () => true,
      ...devices,
    },
    {
      startIncomingCallRingtone: async () => {},
      startOutgoingCallRingback: async () => {},
      stopCallTones() {},
    },
  )
  const session = () =>
    open({
      iceServers: [],
      mediaKind,
      outgoing: false,
      isCurrent: () => isCurrent,
      onIceCandidate() {},
      onConnectionState() {},
      onLocalVideoStream: (key) => shown.push(key),
      onRemoteVideoStream() {},
    })
  return { session, microphone, shown, callEnds: () => (isCurrent = false) }
}

test('a call that ends while the microphone opens leaves it closed', async () => {
  const { session, microphone, callEnds } = setUp()
  const opening = session()
  // Runs right after the call of session(), before anything it awaits can continue.
  callEnds()
  await expect(opening).rejects.toThrow('CALL_CANCELLED')
  // Here the call ends later, inside capture, when the stream is about to be handed over. The
  // callback can use late, since it runs only after setUp has returned. The stream holds the first
  // microphone, which therefore has to be stopped.
  const late = setUp('audio', {
    capture: async () => {
      late.callEnds()
      return { getTracks: () => [microphone] } as unknown as MediaStream
    },
  })
  await expect(late.session()).rejects.toThrow('CALL_CANCELLED')
  expect(microphone.stop).toHaveBeenCalled()
})

test('a closed session gives back microphone and picture, and connects nobody', async () => {
  const { session, microphone, shown } = setUp('video')
  const open = await session()
  const [key] = shown
  // The key stands for a stream in the shared registry, and closing has to take it out of there as
  // well as report null.
  expect(getCallVideoStream(key)).toBeTruthy()
  open.setMuted(true)
  expect(microphone.enabled).toBe(false)
  await open.close()
  expect(microphone.stop).toHaveBeenCalledOnce()
  expect(getCallVideoStream(key)).toBeUndefined()
  expect(shown).toEqual([key, null])
  // After close() each of these has to reject and not open a connection to a member anew.
  for (const late of [
    open.createOffer('anna'),
    open.acceptAnswer('anna', { type: 'answer', sdp: '' }),
    open.addIceCandidate('anna', { candidate: '' }),
  ])
    await expect(late).rejects.toThrow('CALL_CANCELLED')
})

// The name of the browser's error and the kind of call decide the text. The last row has a name
// without a text of its own, so the error's own message comes through.
test.each([
  [
    'NotAllowedError',
    'audio',
    'Разрешите доступ к микрофону в настройках системы для Talvek и перезапустите приложение',
  ],
  ['NotFoundError', 'video', 'Не найдены микрофон или камера'],
  [
    'NotReadableError',
    'audio',
    'Не удалось включить микрофон или камеру. Закройте другие приложения, использующие устройство',
  ],
  ['AbortError', 'audio', 'Lost'],
] as const)('people read why a device stays closed: %s', async (name, kind, message) => {
  const { session } = setUp(kind, {
    capture: async () => {
      // DOMException takes the message first and the name second.
      throw new DOMException('Lost', name)
    },
  })
  await expect(session()).rejects.toThrow(message)
})
