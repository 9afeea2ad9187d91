import { hrefOf, Redirect } from '../../../page/navigation/index.ts'
import { useRoomId } from '../useRoomId.ts'

/** A room is its chat. */
export const RoomRedirect = () => <Redirect to={hrefOf('/chat/[id]', { id: useRoomId() })} />
