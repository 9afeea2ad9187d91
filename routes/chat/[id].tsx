import { useScreenParams } from '../../src/frame/navigation/index.ts'
import { useWideWindow } from '../../src/frame/ui/index.ts'
import { DesktopWorkspace } from '../../src/frame/workspace/index.ts'

export default function Chat() {
  const { id = '' } = useScreenParams()
  return useWideWindow() ? <DesktopWorkspace conversationId={id}>{null}</DesktopWorkspace> : null
}
