/*
 * Searches for people in the sidebar and hands the id of the opened chat to its owner instead of
 * navigating itself. The field feeds a people search, which keeps text, query and phase; the
 * results come from the contacts that all screens share and are filtered here by the query.
 * Choosing a row goes through useStartDirect, and onOpen is called when the chat exists. With
 * nobody to list, a text for the current phase takes the list's place.
 */
import { peopleOutline } from 'ionicons/icons'
import { useEffect, useState, type ReactNode } from 'react'
import { useStore } from 'zustand'
import { useTranslation } from '../../i18n/index.ts'
import {
  matchesPeopleSearch,
  publicProfileHandle,
  useMessenger,
  useMessengerState,
} from '../../messaging/index.ts'
import { SidebarHeading, SidebarTop } from '../../page/layout/Sidebar.tsx'
import { Button, Icon, SearchField, useAppAlert } from '../../ui/index.ts'
import { PhoneContactsPanel } from '../byNumber/PhoneContactsPanel.tsx'
import css from './DesktopPeoplePanel.module.css'
import { createPeopleSearch, type PeopleSearch } from './peopleSearch.ts'
import { PersonRow } from './PersonRow.tsx'
import { useStartDirect } from './useStartDirect.ts'

type Props = {
  /** Takes over once the chat with the chosen person is there. */
  onOpen: (conversationId: string) => void
  /** Stands between the search field and the people until somebody is searched for. */
  afterSearch?: ReactNode
}

/** The sidebar's way to people one doesn't talk to yet. */
export function DesktopPeoplePanel({ onOpen, afterSearch }: Props) {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  const { searchContacts } = useMessenger()
  // Made once and kept in state, because the search holds its own timer and store; a second one
  // would lose what has been typed.
  const [search] = useState(() => createPeopleSearch({ search: searchContacts }))
  // Covers both ends: on mounting, show asks again if a question was cut off, and the stop it
  // returns runs on unmounting.
  useEffect(() => search.show(), [search])
  const { text, query, phase } = useStore(search.store)
  const contacts = useMessengerState((state) => state.contacts)

  // The alert is not awaited, so the chat opens behind it without waiting for it to be closed. Any
  // missingKeys above 0 brings it up, and the number itself isn't shown.
  const { start, openingId } = useStartDirect({
    onStarted(person, { id, missingKeys }) {
      if (missingKeys) {
        const name = publicProfileHandle(person) || person.displayName
        showAlert(
          'Чат создан',
          `${name} пока не открывал Talvek на устройстве. Вы уже можете писать; сообщения станут доступны ему после первого входа.`,
        )
      }
      onOpen(id)
    },
    // The error's own text is dropped here in favour of one fixed sentence.
    onFailed: () => showAlert('Не удалось открыть чат', 'Проверьте соединение и повторите попытку.'),
  })

  // Other screens search too, and leave what they found in the same place. Whoever still answers to the name stays
  // while it is being typed.
  const isAsking = phase === 'answered' || phase === 'searching'
  // After a failure the list is empty even if contacts still holds people who match, which makes
  // room for the retry button. Under two letters it is empty as well.
  const people = isAsking ? contacts.filter((person) => matchesPeopleSearch(person, query)) : []

  // What afterSearch holds is shown by the raw text, not by the query: a single blank in the field
  // already hides it, although nothing is being searched for.
  return (
    <div className={css.panel} data-testid="desktop-people-panel">
      <SidebarTop>
        <SidebarHeading title={t('tabs.people')} hint={t('phoneAuth.findPeopleHint')} />
        <SearchField
          autoFocus
          label={t('phoneAuth.peopleSearch')}
          value={text}
          onChangeText={search.type}
          searching={phase === 'searching'}
        />
      </SidebarTop>
      {!text && afterSearch}
      <div className={css.results}>
        <PhoneContactsPanel compact onOpenChat={onOpen} />
        {people.length ? (
          <ul className={css.list}>
            {people.map((person) => (
              <li key={person.id}>
                <PersonRow
                  person={person}
                  opening={person.id === openingId}
                  disabled={!!openingId}
                  onPress={() => void start(person)}
                />
              </li>
            ))}
          </ul>
        ) : (
          <Nobody phase={phase} onRetry={search.retry} />
        )}
      </div>
    </div>
  )
}

/**
 * Taken from the store's own type, so a phase added to the search makes the record of texts below
 * fail type checking until it has a text.
 */
type Phase = ReturnType<PeopleSearch['store']['getState']>['phase']

function Nobody({ phase, onRetry }: { phase: Phase; onRetry: () => void }) {
  const { t } = useTranslation()
  const texts: Record<Phase, string> = {
    failed: 'Не удалось найти людей. Проверьте соединение.',
    searching: 'Ищем…',
    answered: t('contacts.notFound'),
    tooShort: t('contacts.minChars'),
  }
  // The status role lets screen readers announce the text as the phase changes. Retrying is
  // offered after a failure alone, and asks for the same query after the usual pause.
  return (
    <div className={css.nobody} role="status">
      <Icon icon={peopleOutline} size={32} />
      <p>{texts[phase]}</p>
      {phase === 'failed' && (
        <Button look="muted" onPress={onRetry}>
          Повторить
        </Button>
      )}
    </div>
  )
}
