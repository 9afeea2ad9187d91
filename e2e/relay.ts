// A relay for calls, as they stand in the net for computers behind strict routers, with a switch. It speaks as much of
// TURN over UDP as browsers need to reach each other through it.
import { createHash, createHmac, randomBytes } from 'node:crypto'
import { createSocket, type RemoteInfo, type Socket } from 'node:dgram'
import { once } from 'node:events'

const HOST = '127.0.0.1'
const REALM = 'relay'
/**
 * These four bytes stand in the header of the messages written here, and they are also the mask
 * for ports and addresses.
 */
const COOKIE = Buffer.from([0x21, 0x12, 0xa4, 0x42])
const LIFETIME_S = 600

const Ask = { bind: 1, allocate: 3, refresh: 4, send: 0x16, data: 0x17, permit: 8, bindChannel: 9 } as const
/**
 * A reply's type is the request's type with these bits added: allocate, 3, becomes 0x103 when
 * granted and 0x113 when refused.
 */
const SUCCESS = 0x100
const FAILURE = 0x110
const Field = {
  userName: 0x06,
  integrity: 0x08,
  error: 0x09,
  channel: 0x0c,
  lifetime: 0x0d,
  peer: 0x12,
  data: 0x13,
  realm: 0x14,
  nonce: 0x15,
  relayed: 0x16,
  mapped: 0x20,
} as const

type Address = Pick<RemoteInfo, 'address' | 'port'>
type Fields = [type: number, value: Buffer][]
/** What one connection of a browser has here: an address of its own, and short names for those it speaks to. */
type Allocation = { socket: Socket; port: number; channels: Map<number, Address> }

const keyOf = ({ address, port }: Address) => `${address}:${port}`
/**
 * Buffer.from keeps the lowest eight bits of a number, so the shifted values need no mask: 600
 * becomes 0, 0, 2, 88.
 */
const number32 = (value: number) => Buffer.from([value >>> 24, value >>> 16, value >>> 8, value])
const number16 = (value: number) => Buffer.from([value >>> 8, value])
/**
 * Masking twice gives the first bytes back, so writing and reading share this. The mask starts
 * anew with each call, which is why port and address are masked apart.
 */
const masked = (bytes: Buffer) => bytes.map((byte, index) => byte ^ COOKIE[index % 4])

const writeAddress = ({ address, port }: Address) =>
  Buffer.concat([
    Buffer.from([0, 1]),
    masked(number16(port)),
    masked(Buffer.from(address.split('.').map(Number))),
  ])
/**
 * The first two bytes, which writeAddress fills with 0 and 1, are skipped. Four address bytes are
 * read, so this holds for IPv4.
 */
const readAddress = (value: Buffer): Address => ({
  port: Buffer.from(masked(value.subarray(2, 4))).readUInt16BE(),
  address: masked(value.subarray(4, 8)).join('.'),
})

/**
 * A field's length is written without its padding, but the padding counts in the length of the
 * body. A value of 5 bytes gets -5 & 3 = 3 zeros, and one of 8 gets none.
 */
function writeMessage(type: number, transaction: Buffer, fields: Fields, key?: Buffer): Buffer {
  const body = Buffer.concat(
    fields.flatMap(([field, value]) => [
      number16(field),
      number16(value.length),
      value,
      Buffer.alloc(-value.length & 3),
    ]),
  )
  const head = (length: number) => Buffer.concat([number16(type), number16(length), COOKIE, transaction])
  if (!key) return Buffer.concat([head(body.length), body])
  // The signature counts itself in the length.
  const signed = Buffer.concat([head(body.length + 24), body])
  // The header must carry its final length before this runs: the 24 added above are 4 bytes of
  // field head and 20 of SHA-1.
  const signature = createHmac('sha1', key).update(signed).digest()
  return Buffer.concat([signed, number16(Field.integrity), number16(20), signature])
}

/**
 * Walks the fields behind the 20 bytes of header. Of a repeated field the first value stands.
 * signedLength is where the signature field begins, or 0 if there is none, and keyOfUser takes
 * that 0 as unsigned.
 */
function readFields(message: Buffer) {
  const fields = new Map<number, Buffer>()
  let signedLength = 0
  for (let at = 20; at + 4 <= message.length;) {
    const [type, length] = [message.readUInt16BE(at), message.readUInt16BE(at + 2)]
    if (type === Field.integrity) signedLength = at
    if (!fields.has(type)) fields.set(type, message.subarray(at + 4, at + 4 + length))
    at += 4 + length + (-length & 3)
  }
  return { fields, signedLength }
}

export async function openRelay() {
  const secret = randomBytes(16).toString('hex')
  const nonce = randomBytes(8)
  const allocations = new Map<string, Allocation>()
  const door = createSocket('udp4')
  let isPaused = false
  door.bind(0, HOST)
  await once(door, 'listening')

  /** The service lends names that end at a time, signed with the secret that it shares with the relay. */
  function keyOfUser(message: Buffer): Buffer | undefined {
    const { fields, signedLength } = readFields(message)
    const name = fields.get(Field.userName)?.toString()
    // parseInt stops at the first character that is no digit, so a name such as "1700000000:anna"
    // ends at second 1700000000.
    if (!name || !signedLength || Number.parseInt(name, 10) < Date.now() / 1000) return undefined
    const password = createHmac('sha1', secret).update(name).digest('base64')
    const key = createHash('md5').update(`${name}:${REALM}:${password}`).digest()
    // A copy, because subarray shares its memory with the message and the next line writes into
    // it.
    const signed = Buffer.from(message.subarray(0, signedLength))
    // The length must read as it did when the sender signed, even if fields follow the signature.
    // With the signature at byte 100 that is 100 + 24 - 20 = 104.
    signed.writeUInt16BE(signedLength + 24 - 20, 2)
    const isSigned = createHmac('sha1', key).update(signed).digest().equals(fields.get(Field.integrity)!)
    return isSigned ? key : undefined
  }

  async function allocate(client: RemoteInfo): Promise<Allocation> {
    const socket = createSocket('udp4')
    socket.bind(0, HOST)
    await once(socket, 'listening')
    const allocation = { socket, port: socket.address().port, channels: new Map<number, Address>() }
    socket.on('message', (data, from) => {
      if (isPaused) return
      // A peer that has a channel is wrapped in 4 bytes of head; for others the packet becomes a
      // full message that names the sender.
      const [channel] = [...allocation.channels].find(([, peer]) => keyOf(peer) === keyOf(from)) ?? []
      const packet = channel
        ? Buffer.concat([number16(channel), number16(data.length), data])
        : writeMessage(Ask.data, randomBytes(12), [
            [Field.peer, writeAddress(from)],
            [Field.data, data],
          ])
      door.send(packet, client.port, client.address)
    })
    allocations.set(keyOf(client), allocation)
    return allocation
  }

  function forward({ socket }: Allocation, data: Buffer, peer: Address | undefined) {
    if (peer) socket.send(data, peer.port, peer.address)
  }

  async function answer(message: Buffer, client: RemoteInfo) {
    const type = message.readUInt16BE()
    const known = allocations.get(keyOf(client))
    // This bit tells channel packets from messages, and the whole number is then the channel, as
    // bindChannel stored it. A channel that nobody bound finds no peer, and forward drops the
    // packet.
    if (type & 0x4000) {
      const data = message.subarray(4, 4 + message.readUInt16BE(2))
      return known && forward(known, data, known.channels.get(type))
    }
    const { fields } = readFields(message)
    const peer = fields.get(Field.peer)
    // Send gets no reply, and without an allocation or a peer nothing happens.
    if (type === Ask.send) return known && peer && forward(known, fields.get(Field.data)!, readAddress(peer))

    const transaction = message.subarray(8, 20)
    const reply = (fate: number, values: Fields, key?: Buffer) =>
      door.send(writeMessage(type | fate, transaction, values, key), client.port, client.address)
    const mapped: Fields[number] = [Field.mapped, writeAddress(client)]
    // Answered before the user is looked at: a browser may ask for its own address without a name.
    if (type === Ask.bind) return reply(SUCCESS, [mapped])
    const key = keyOfUser(message)
    // The error bytes 4 and 1 mean 401. A browser's first request comes unsigned, and from this
    // refusal it learns the realm and nonce it needs to sign the next one.
    if (!key)
      return reply(FAILURE, [
        [Field.error, Buffer.from([0, 0, 4, 1])],
        [Field.realm, Buffer.from(REALM)],
        [Field.nonce, nonce],
      ])
    const lifetime: Fields[number] = [Field.lifetime, number32(LIFETIME_S)]
    if (type === Ask.allocate) {
      // Who asks again from the same address and port gets the port they already have.
      const { port } = known ?? (await allocate(client))
      return reply(SUCCESS, [[Field.relayed, writeAddress({ address: HOST, port })], mapped, lifetime], key)
    }
    if (type === Ask.bindChannel)
      known?.channels.set(fields.get(Field.channel)!.readUInt16BE(), readAddress(peer!))
    reply(SUCCESS, type === Ask.refresh ? [lifetime] : [], key)
  }
  door.on('message', (message, client) => {
    // What arrives during a pause is dropped, not kept for later.
    if (!isPaused) void answer(message, client)
  })

  return {
    /** How the service learns of it. */
    settings: { TALVEK_TURN_URLS: `turn:${HOST}:${door.address().port}`, TALVEK_TURN_SECRET: secret },
    /** It stays silent, as when the net between two people is gone. */
    pause: () => void (isPaused = true),
    // Sockets and channels outlive the pause, so a call can go on without asking for a new
    // allocation.
    resume: () => void (isPaused = false),
    close() {
      // An open socket keeps the process alive, so those of the allocations are closed along with
      // the door.
      for (const { socket } of allocations.values()) socket.close()
      door.close()
    },
  }
}
