// Makes the application's sounds. Run it after changing one:
//   node dev/sounds/render.ts
import { writeFileSync } from 'node:fs'

const RATE = 44_100

/** A soft drop: the tone rises a little while it fades. */
function sendMessage(): Float32Array {
  const seconds = 0.16
  const samples = new Float32Array(Math.round(seconds * RATE))
  let phase = 0
  for (const index of samples.keys()) {
    const time = index / RATE
    const pitch = 520 + 420 * (1 - Math.exp(-time * 45))
    phase += (2 * Math.PI * pitch) / RATE
    const attack = Math.min(1, time / 0.004)
    const fade = Math.exp(-time * 34) * Math.min(1, (seconds - time) / 0.02)
    samples[index] = 0.42 * attack * fade * (Math.sin(phase) + 0.18 * Math.sin(2 * phase))
  }
  return samples
}

/** One channel, 16 bits. */
function wav(samples: Float32Array): Buffer {
  const file = Buffer.alloc(44 + 2 * samples.length)
  file.write('RIFF', 0)
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(2 * RATE, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(2 * samples.length, 40)
  for (const [index, sample] of samples.entries())
    file.writeInt16LE(Math.round(sample * 32_767), 44 + 2 * index)
  return file
}

writeFileSync(new URL('../../assets/sounds/send-message.wav', import.meta.url), wav(sendMessage()))
