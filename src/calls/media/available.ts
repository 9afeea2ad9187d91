/** This page can capture sound and reach others directly. */
export const canUseNativeAudioCalls = () =>
  typeof window !== 'undefined' &&
  typeof navigator?.mediaDevices?.getUserMedia === 'function' &&
  typeof RTCPeerConnection === 'function'
