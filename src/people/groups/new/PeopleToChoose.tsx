/*
 * Searches for people and lists them as checkboxes, with the choice itself held by the caller. The
 * search store gives the text and phase, while the people are read from the messenger's contacts.
 * A chosen person stays in the list and is marked as checked, so the same press adds and removes
 * them.
 */
import { checkmark, peopleOutline } from 'ionicons/icons'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useMessenger, useMessengerState, type Profile } from '../../../messaging/index.ts'
import { Icon, SearchField } from '../../../ui/index.ts'
import { createPeopleSearch } from '../../search/peopleSearch.ts'
import { PersonButton } from '../PersonButton.tsx'
import css from './PeopleToChoose.module.css'

type Words = {
  title: string
  search: string
  nobody: string
  nobodyHint: string
  /** Stands there before anybody is looked for; nothing does where people are optional. */
  start?: { title: string; hint: string }
}

/**
 * Stands in when the caller passes no words.
 */
const group: Words = {
  title: 'ДОБАВИТЬ УЧАСТНИКОВ',
  search: 'Введите идентификатор',
  nobody: 'Никого не нашли',
  nobodyHint: 'Проверьте написание идентификатора',
  start: {
    title: 'Найдите своих людей',
    hint: 'Каждый участник должен сначала создать свой @идентификатор в Talvek.',
  },
}

type Props = { chosen: readonly Profile[]; words?: Words; onToggle: (person: Profile) => void }

export function PeopleToChoose({ chosen, words = group, onToggle }: Props) {
  const { searchContacts } = useMessenger()
  // Made once by the lazy initializer, as a new search on each render would lose the text typed so
  // far.
  const [search] = useState(() => createPeopleSearch({ search: searchContacts }))
  // What show returns is run as the cleanup on unmount.
  useEffect(() => search.show(), [search])
  const { text, phase } = useStore(search.store)
  const contacts = useMessengerState((state) => state.contacts)

  const isShort = phase === 'tooShort'
  // Contacts are shared and outlive a search, so they are held back until the text is long enough.
  const people = isShort ? [] : contacts
  const isChosen = new Set(chosen.map(({ id }) => id))
  const { start, nobody, nobodyHint } = words
  // Until a search has ended the note comes from start, and words without start give undefined,
  // which drops the whole block. nobody is used in the other phases alone, so a search under way
  // isn't taken for an empty result.
  const note = isShort || phase === 'searching' ? start?.title : nobody

  return (
    <section className={css.section}>
      <h2 className={css.caption}>{words.title}</h2>
      <SearchField
        label={words.search}
        value={text}
        onChangeText={search.type}
        searching={phase === 'searching'}
      />
      {people.map((person) => (
        <PersonButton
          key={person.id}
          role="checkbox"
          aria-checked={isChosen.has(person.id)}
          person={person}
          avatarSize={46}
          onPress={() => onToggle(person)}
          end={
            <span className={css.box}>
              <Icon icon={checkmark} size={16} />
            </span>
          }
        />
      ))}
      {!people.length && note && (
        <div className={css.nobody} role="status">
          <Icon icon={peopleOutline} size={32} />
          <b>{note}</b>
          <p>{isShort ? start?.hint : nobodyHint}</p>
        </div>
      )}
    </section>
  )
}
