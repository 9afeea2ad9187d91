/*
 * Searches for people and bots and puts together the rights that one of them is to have. The query
 * gives a list of candidates; pressing one starts a draft without rights, and `Rights` switches
 * them on and off in it. The draft stays in this component until a button hands the candidate and
 * the list to the channel, which sends them and keeps the outcome in its store.
 */
import { useState } from 'react'
import { useStore } from 'zustand'
import type { ChannelCandidate, ChannelPermission } from '../../../supabase/functions/_cloud/contract.ts'
import { useSearch } from '../client/useSearch.ts'
import { CloudButton, CloudCard, CloudInput, CloudText } from '../kit/index.ts'
import css from './cards.module.css'
import type { Channel } from './channel.ts'

/**
 * The order here is the order of the buttons. The Record type makes a permission without a label a
 * type error.
 */
const rights: Record<ChannelPermission, string> = {
  publish: 'Публикация',
  edit: 'Редактирование и закрепление',
  delete: 'Удаление публикаций',
  members: 'Участники и приглашения',
  admins: 'Назначение администраторов',
}

/** Whose rights are being put together, and which so far. */
type Chosen = { candidate: ChannelCandidate; permissions: readonly ChannelPermission[] }

/**
 * Passed on unchanged to `Rights`, which needs both as well.
 */
type Props = {
  /** Nobody hands on a right that they don't have. */
  held: readonly ChannelPermission[]
  channel: Channel
}

export function Administrators({ held, channel }: Props) {
  const [query, setQuery] = useState('')
  const { results = [], error } = useSearch(query, channel.findCandidates, { shortest: 2 })
  // Held apart from the query, so a new search changes the results but leaves the draft standing.
  // Pressing a candidate again starts it over with no rights.
  const [chosen, setChosen] = useState<Chosen>()
  return (
    <CloudCard>
      <h2 className={css.heading}>Добавить администратора или бота</h2>
      <CloudInput
        label="Найдите по имени пользователя"
        value={query}
        onChangeText={setQuery}
        autoCapitalize="none"
        spellCheck={false}
      />
      {error && <CloudText error>{error}</CloudText>}
      {results.map((candidate) => (
        <CloudButton
          key={candidate.id}
          secondary
          title={`${candidate.name} · @${candidate.username} · ${candidate.kind === 'bot' ? 'Бот' : 'Пользователь'}`}
          aria-pressed={candidate.id === chosen?.candidate.id}
          onPress={() => setChosen({ candidate, permissions: [] })}
        />
      ))}
      {chosen && <Rights chosen={chosen} onChange={setChosen} held={held} channel={channel} />}
    </CloudCard>
  )
}

type RightsProps = Props & { chosen: Chosen; onChange: (chosen: Chosen) => void }

function Rights({ chosen, onChange, held, channel }: RightsProps) {
  // Picks out `busy` alone, so other changes in the channel's store don't draw this part again.
  const busy = useStore(channel.store, (state) => state.busy)
  const { candidate, permissions } = chosen
  // Hands up a new draft instead of changing the old one: from ["publish"], pressing edit gives
  // ["publish", "edit"], and pressing publish after that leaves ["edit"].
  const toggle = (right: ChannelPermission) =>
    onChange({
      candidate,
      permissions: permissions.includes(right)
        ? permissions.filter((one) => one !== right)
        : [...permissions, right],
    })

  // A right outside `held` gets no button and so can't enter the draft. Saving with nothing
  // switched on sends the same empty list as the button that withdraws the rights.
  return (
    <>
      <CloudText>Права для @{candidate.username}</CloudText>
      <div className={css.pair}>
        {Object.entries(rights)
          .map(([right, label]) => ({ right: right as ChannelPermission, label }))
          .filter(({ right }) => held.includes(right))
          .map(({ right, label }) => (
            <CloudButton
              key={right}
              secondary={!permissions.includes(right)}
              title={permissions.includes(right) ? `✓ ${label}` : label}
              aria-pressed={permissions.includes(right)}
              onPress={() => toggle(right)}
            />
          ))}
      </div>
      <CloudButton
        title="Сохранить права"
        disabled={busy}
        onPress={() => void channel.permit(candidate, permissions)}
      />
      <CloudButton
        secondary
        title="Отозвать все права"
        disabled={busy}
        onPress={() => void channel.permit(candidate, [])}
      />
      <CloudButton
        secondary
        title="Разрешить вступление после блокировки"
        disabled={busy}
        onPress={() => void channel.unban(candidate)}
      />
    </>
  )
}
