/*
 * Lists a channel's members with their roles, and offers to ban those who don't own it. The list
 * comes from the channel's store, and `ban` reads it again once the service has accepted.
 */
import { useStore } from 'zustand'
import type { ChannelMember } from '../../../supabase/functions/_cloud/contract.ts'
import { HapticPressable } from '../../ui/index.ts'
import { CloudCard } from '../kit/index.ts'
import css from './cards.module.css'
import type { Channel } from './channel.ts'

/**
 * Typed by role, so a new role without a label is a type error.
 */
const roles: Record<ChannelMember['role'], string> = {
  owner: 'Владелец',
  admin: 'Администратор',
  subscriber: 'Подписчик',
}

export function Members({ channel }: { channel: Channel }) {
  const { members, busy } = useStore(channel.store)
  // The key joins kind and id, so a user and a bot with equal ids stay apart. The id also stands
  // in for an empty name.
  return (
    <CloudCard>
      <h2 className={css.heading}>Участники</h2>
      <ul className={css.members}>
        {members.map((member) => (
          <li key={`${member.actor_kind}:${member.actor_id}`}>
            <p>
              {member.name || member.actor_id} · <span>{roles[member.role]}</span>
            </p>
            {member.role !== 'owner' && (
              <HapticPressable disabled={busy} onPress={() => void channel.ban(member)}>
                Удалить и запретить вступление
              </HapticPressable>
            )}
          </li>
        ))}
      </ul>
    </CloudCard>
  )
}
