import type { CloudMethod, CloudParams, CloudResult } from '../../../supabase/functions/_cloud/contract.ts'
import { createRun } from '../../lib/work/runs.ts'
import { createChanges } from './changes.ts'
import type { CloudCall } from './client.ts'
import { messageOf } from './errors.ts'

type Told = { busy: boolean; error: string }
type Screen = { getState(): Told; setState(told: Partial<Told>): void }

/** What the buttons of one screen do: one thing at a time, and what fails is told on the screen. */
export function createActions({
  call,
  store,
  refreshInbox,
  failed = () => {},
}: {
  call: CloudCall
  store: Screen
  refreshInbox: () => Promise<void>
  failed?: (error: unknown) => void
}) {
  const change = createChanges(call)

  /** What the service answered; nothing when it was busy or refused. `done`: ends before the next may begin. */
  return async function act<M extends CloudMethod>(
    method: M,
    params: CloudParams<M>,
    done: (result: CloudResult<M>) => unknown,
  ): Promise<CloudResult<M> | undefined> {
    if (store.getState().busy) return undefined
    store.setState({ busy: true, error: '' })
    try {
      const result = await change(method, params)
      void refreshInbox()
      await done(result)
      return result
    } catch (error) {
      store.setState({ error: messageOf(error, 'Ошибка') })
      failed(error)
      return undefined
    } finally {
      store.setState({ busy: false })
    }
  }
}

/** Reads what a screen shows. When that fails it is told there, until it succeeds. */
export function createReading(store: Screen, read: () => Promise<void>) {
  let told = ''
  return createRun(async () => {
    try {
      await read()
      if (store.getState().error === told) store.setState({ error: '' })
    } catch (error) {
      told = messageOf(error, 'Ошибка')
      store.setState({ error: told })
    }
  })
}
