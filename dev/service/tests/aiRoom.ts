/*
 * Prepares an AI room for tests: the owner makes a group and a project, and the two are joined
 * with the autonomy level `approval`. The result carries both ids and `grant`, with which a test
 * later lets a connection into the room on the owner's behalf.
 */
import type { Service } from '../index.ts'
import { done, type Person } from './person.ts'

/** An AI room of a project, where agents act once people agree. */
export async function aiRoom(service: Service, owner: Person, members: Person[]) {
  const room = await done(
    owner.client.rpc('create_group', {
      member_ids: members.map(({ id }) => id),
      encrypted_title: 'x',
      encrypted_title_nonce: 'x',
      encrypted_title_aad: 'x',
    }),
  )
  // Written straight into the database, not through the owner's client, and before the project is
  // linked to the room.
  await service.query('insert into public.ai_rooms (conversation_id) values ($1)', [room])
  const { id: project } = await done(
    owner.client.from('ai_projects').insert({ name: 'Магазин' }).select('id').single<{ id: string }>(),
  )
  const link = { project_id: project, conversation_id: room, task: '', category: 'other' }
  await done(owner.client.from('ai_project_rooms').insert({ ...link, autonomy_level: 'approval' }))
  return {
    room: room as string,
    project,
    grant: (connection: string) =>
      done(
        owner.client.from('ai_room_connection_grants').upsert({
          conversation_id: room,
          connection_id: connection,
          permission_mode: 'approval',
          granted_by: owner.id,
        }),
      ),
  }
}
