/*
 * Finds people by their identifier and adds the one pressed to the group. The sheet owns the
 * search, while Candidates connects it to the view, reads the people from the messenger's shared
 * contacts and leaves out those already listed. Inviting runs through the caller's change, so it
 * shares one busyId with the other member changes and its failures are told there.
 */
import { add, personAddOutline, personOutline, searchOutline } from 'ionicons/icons'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useMessenger, useMessengerState, type Conversation, type Profile } from '../../../messaging/index.ts'
import { Icon, SearchField, Spinner, useAppAlert } from '../../../ui/index.ts'
import { BottomSheet, SheetHeading } from '../../../ui/sheets/index.ts'
import { createPeopleSearch, type PeopleSearch } from '../../search/peopleSearch.ts'
import { PersonButton } from '../PersonButton.tsx'
import css from './InviteSheet.module.css'
import type { MemberChange } from './useMemberChange.ts'

type Props = {
  group: Conversation
  /** They are in already. */
  listed: readonly Profile[]
  visible: boolean
  onClose: () => void
  /**
   * Comes from the list and not from a hook call here: a second useMemberChange would have its own
   * busyId and let two changes overlap.
   */
  change: MemberChange
}

export function InviteSheet({ visible, onClose, change, ...people }: Props) {
  const { searchContacts } = useMessenger()
  // What was looked for is still there when the sheet opens again.
  const [search] = useState(() =>
    createPeopleSearch({
      // The field's own words ask for an "@", which elsewhere means that nobody's name counts.
      search: (query) => searchContacts(query.replace(/^@/, '')),
      pauseMs: 240,
    }),
  )
  const isBusy = !!change.busyId
  return (
    <BottomSheet visible={visible} label={title} busy={isBusy} onClose={onClose} className={css.sheet}>
      <SheetHeading
        icon={personAddOutline}
        title={title}
        text="Введите @идентификатор пользователя"
        busy={isBusy}
        onClose={onClose}
      />
      <Candidates {...people} search={search} change={change} onInvited={onClose} />
    </BottomSheet>
  )
}

/**
 * Declared below InviteSheet but read only when it renders, by which time the module has run.
 */
const title = 'Пригласить участника'

type CandidatesProps = Pick<Props, 'group' | 'listed' | 'change'> & {
  search: PeopleSearch
  onInvited: () => void
}

function Candidates({ group, listed, change, search, onInvited }: CandidatesProps) {
  const { showAlert } = useAppAlert()
  const { addGroupMember } = useMessenger()
  const { text, phase } = useStore(search.store)
  const contacts = useMessengerState((state) => state.contacts)
  useEffect(() => {
    search.retry() // another screen may have found other people since
    // What show returns is the effect's cleanup, run when Candidates unmounts.
    return search.show()
  }, [search])

  const isKnown = new Set(listed.map(({ id }) => id))
  // contacts is shared state and may hold people from an earlier search, so below the minimum
  // length none of them are shown.
  const people = phase === 'tooShort' ? [] : contacts.filter(({ id }) => !isKnown.has(id))

  const invite = (person: Profile) =>
    change.run(
      person.id,
      async () => {
        // A rejection here skips the rest and reaches the catch in run, so the text and the open
        // sheet stay for another try. On success the search is cleared and the sheet closed before
        // the note on missing keys, which is not a failure: the person has been added.
        const { missingKeys } = await addGroupMember(group.id, person.id)
        search.type('')
        onInvited()
        if (missingKeys) {
          showAlert(
            'Участник добавлен',
            'Ключ появится после того, как участник откроет Talvek на своём устройстве.',
          )
        }
      },
      'Не удалось пригласить',
    )

  return (
    <>
      <SearchField
        autoFocus
        label="@идентификатор"
        value={text}
        onChangeText={search.type}
        searching={phase === 'searching'}
      />
      <div className={css.people}>
        {people.map((person) => (
          <PersonButton
            key={person.id}
            person={person}
            avatarSize={44}
            disabled={!!change.busyId}
            onPress={() => void invite(person)}
            end={
              <span className={css.add}>
                {change.busyId === person.id ? <Spinner /> : <Icon icon={add} />}
              </span>
            }
          />
        ))}
        {!people.length && phase !== 'searching' && (
          <div className={css.nobody} role="status">
            <Icon icon={phase === 'tooShort' ? searchOutline : personOutline} size={32} />
            <p>{phase === 'tooShort' ? 'Введите минимум 2 символа' : 'Новых участников не найдено'}</p>
          </div>
        )}
      </div>
    </>
  )
}
