import address from '../../../assets/sounds/send-message.wav'

const VOLUME = 0.72

let player: Promise<{ context: AudioContext; sound: AudioBuffer }> | undefined

async function load() {
  const context = new AudioContext()
  const file = await fetch(address)
  return { context, sound: await context.decodeAudioData(await file.arrayBuffer()) }
}

/** Sounds may overlap when somebody writes quickly. Silence is no failure. */
export async function playSendSound(): Promise<void> {
  try {
    const { context, sound } = await (player ??= load())
    const source = context.createBufferSource()
    const volume = context.createGain()
    source.buffer = sound
    volume.gain.value = VOLUME
    source.connect(volume).connect(context.destination)
    source.start()
  } catch {
    player = undefined
  }
}
