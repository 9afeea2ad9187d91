import { hrefOf, Redirect, useScreenParams } from '../../../page/navigation/index.ts'

/** A room is its chat. */
export const RoomRedirect = () => <Redirect to={hrefOf('/chat/[id]', { id: useScreenParams().roomId })} />
