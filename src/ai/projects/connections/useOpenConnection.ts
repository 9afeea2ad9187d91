/*
 * Returns a function that opens the screen of a connection for the current project and room.
 */
import { useRouter, useScreenParams } from '../../../page/navigation/index.ts'
import type { ProjectConnection } from '../../data/index.ts'
import { connectionScreen } from './connectionScreen.ts'

/** Leads to where a service is connected, or managed. */
export function useOpenConnection() {
  const router = useRouter()
  const { projectId, roomId } = useScreenParams()

  // An 'available' connection is passed on without its id, so the screen gets no connectionId.
  // Known values travel as JSON, the kind of text beginForm reads.
  return ({ id, type, status }: ProjectConnection, known?: Readonly<Record<string, string>>) =>
    router.push(
      connectionScreen(type, projectId, {
        roomId,
        connectionId: status === 'available' ? undefined : id,
        initialValues: known && JSON.stringify(known),
      }),
    )
}
