import { useRouter, useScreenParams } from '../../../page/navigation/index.ts'
import type { ProjectConnection } from '../../data/index.ts'

/** Leads to where a service is connected, or managed. */
export function useOpenConnection() {
  const router = useRouter()
  const { projectId, roomId } = useScreenParams()

  return ({ id, type, status }: ProjectConnection, known?: Readonly<Record<string, string>>) => {
    if (type === 'ssh-server') return router.push('/server-terminal', { projectId, manageOnly: '1' })
    if (type === 'browser-session')
      return router.push('/projects/[projectId]/browser-sessions', { projectId })
    router.push('/projects/[projectId]/connections/[connectionType]', {
      projectId,
      connectionType: type,
      roomId,
      connectionId: status === 'available' ? undefined : id,
      initialValues: known && JSON.stringify(known),
    })
  }
}
