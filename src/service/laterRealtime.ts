// Stands in for the live connection of the service's client, whose code comes after the first picture. What is asked of
// it until then is done in the same order as soon as it is there.
import type { RealtimeChannel, RealtimeClient as Connection } from '@supabase/supabase-js'

import { afterFirstPicture } from '../lib/work/firstPicture.ts'

/**
 * Collects `on` and `subscribe` calls until `begin` hands over the real channel, and passes later
 * ones straight on.
 */
class LaterChannel {
  made: RealtimeChannel | undefined
  private calls: ((channel: RealtimeChannel) => unknown)[] = []

  begin(channel: RealtimeChannel) {
    this.made = channel
    for (const call of this.calls) call(channel)
  }
  private ask(call: (channel: RealtimeChannel) => unknown) {
    if (this.made) call(this.made)
    else this.calls.push(call)
    return this
  }

  on = (...values: Parameters<RealtimeChannel['on']>) => this.ask((channel) => channel.on(...values))
  subscribe = (...values: Parameters<RealtimeChannel['subscribe']>) =>
    this.ask((channel) => channel.subscribe(...values))
  /**
   * Not queued: before the real channel exists the message is dropped, and the caller gets
   * 'error'.
   */
  send = async (...values: Parameters<RealtimeChannel['send']>) => this.made?.send(...values) ?? 'error'
  get state() {
    return this.made?.state ?? 'closed'
  }
}

export class RealtimeClient {
  private made: Connection | undefined
  private loading: Promise<Connection> | undefined
  private readonly values: ConstructorParameters<typeof Connection>

  constructor(...values: ConstructorParameters<typeof Connection>) {
    this.values = values
  }

  private get coming() {
    // Whoever asks shares one load, so a second request during it doesn't make a second
    // connection.
    return (this.loading ??= this.load())
  }
  private async load() {
    await afterFirstPicture()
    const module = await import('@supabase/realtime-js/dist/module/index.js')
    return (this.made = new module.RealtimeClient(...this.values))
  }

  channel(...values: Parameters<Connection['channel']>) {
    if (this.made) return this.made.channel(...values)
    const later = new LaterChannel()
    void this.coming.then((connection) => later.begin(connection.channel(...values)))
    return later
  }
  async removeChannel(channel: RealtimeChannel | LaterChannel) {
    const connection = await this.coming
    // `made` is set by now: `channel` hooked its `begin` onto the same promise earlier, and
    // callbacks of one promise run in the order they were added.
    return connection.removeChannel(channel instanceof LaterChannel ? channel.made! : channel)
  }
  setAuth = async (token?: string | null) => (await this.coming).setAuth(token)
  isConnected = () => this.made?.isConnected() ?? false
  /**
   * Neither this nor `disconnect` starts the load; until it is done they do nothing.
   */
  connect = () => this.made?.connect()
  disconnect = async () => this.made?.disconnect()
}
