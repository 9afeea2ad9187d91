// Byte arrays and long texts between the page and the layer. They go over the loopback server: the debugging
// protocol would spell them out letter by letter.
import type { IncomingMessage } from 'node:http'
import type { Parcel } from '../page/values.ts'
import type { Loopback } from './loopback.ts'

export type Parcels = ReturnType<typeof createParcels>

export function createParcels({ loopback }: { loopback: Loopback }) {
  const arrivals = new Map<string, PromiseWithResolvers<Uint8Array>>()
  const departures = new Map<string, Parcel>()
  let count = 0

  // The message that names a parcel may come before it, or after.
  function arrivalOf(name: string) {
    let arrival = arrivals.get(name)
    if (!arrival) {
      arrivals.set(name, (arrival = Promise.withResolvers()))
      arrival.promise.catch(() => {}) // when a page leaves in the middle, nobody may be waiting
    }
    return arrival
  }

  const address = loopback.open(async (name, request, response) => {
    response.setHeader('access-control-allow-origin', '*')
    if (request.method === 'POST') {
      await bytesOf(request).then(arrivalOf(name).resolve, arrivalOf(name).reject)
      response.end()
    } else {
      response.end(departures.get(name))
      departures.delete(name)
    }
  })

  return {
    address,
    send: (parcel: Parcel) => {
      const name = String(++count)
      departures.set(name, parcel)
      return name
    },
    take: async (name: string): Promise<Uint8Array> => {
      try {
        return await arrivalOf(name).promise
      } finally {
        arrivals.delete(name)
      }
    },
  }
}

/** In memory of their own, so that whoever gets them may hand that memory on to a worker. */
async function bytesOf(request: IncomingMessage) {
  const bytes = new Uint8Array(Number(request.headers['content-length']))
  let size = 0
  for await (const part of request as AsyncIterable<Buffer>) {
    bytes.set(part, size)
    size += part.length
  }
  return bytes
}
