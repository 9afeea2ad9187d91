import { checkmark, peopleOutline } from 'ionicons/icons'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useMessenger, useMessengerState, type Profile } from '../../../messaging/index.ts'
import { Icon, SearchField } from '../../../ui/index.ts'
import { createPeopleSearch } from '../../search/peopleSearch.ts'
import { PersonButton } from '../PersonButton.tsx'
import css from './PeopleToChoose.module.css'

type Props = { chosen: readonly Profile[]; onToggle: (person: Profile) => void }

export function PeopleToChoose({ chosen, onToggle }: Props) {
  const { searchContacts } = useMessenger()
  const [search] = useState(() => createPeopleSearch({ search: searchContacts }))
  useEffect(() => search.show(), [search])
  const { text, phase } = useStore(search.store)
  const contacts = useMessengerState((state) => state.contacts)

  const isShort = phase === 'tooShort'
  const people = isShort ? [] : contacts
  const isChosen = new Set(chosen.map(({ id }) => id))

  return (
    <section className={css.section}>
      <h2 className={css.caption}>ДОБАВИТЬ УЧАСТНИКОВ</h2>
      <SearchField
        label="Введите идентификатор"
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
      {!people.length && (
        <div className={css.nobody} role="status">
          <Icon icon={peopleOutline} size={32} />
          <b>{isShort || phase === 'searching' ? 'Найдите своих людей' : 'Никого не нашли'}</b>
          <p>
            {isShort
              ? 'Каждый участник должен сначала создать свой @идентификатор в Talvek.'
              : 'Проверьте написание идентификатора'}
          </p>
        </div>
      )}
    </section>
  )
}
