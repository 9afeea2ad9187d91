/*
 * Lets somebody find people by typing and start a chat or a group with one of them. Typed text
 * goes to a people search, whose phase steers the spinner, the list and the hint, while the people
 * themselves arrive through the messenger's shared contacts. A press on a row opens the direct
 * chat and moves on to its screen; the button beside it opens the new group screen with that
 * person filled in. The user's own card stands above the field.
 */
import { peopleOutline, personAddOutline } from 'ionicons/icons'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useAuth } from '../../accounts/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import {
  hasAutomaticPhoneHandle,
  ownProfileIdentifier,
  publicProfileHandle,
  useMessenger,
  useMessengerState,
} from '../../messaging/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { errorText } from '../../ui/errorText.ts'
import { Avatar, Button, Icon, moveIntoList, SearchField, useAppAlert } from '../../ui/index.ts'
import { PhoneContactsPanel } from '../byNumber/PhoneContactsPanel.tsx'
import css from './ContactsTabScreen.module.css'
import { createPeopleSearch } from './peopleSearch.ts'
import { PersonRow } from './PersonRow.tsx'
import { useStartDirect } from './useStartDirect.ts'

/**
 * The chat's screen is pushed at once and the alert follows after this many milliseconds, so that
 * it appears over the chat and not over this list.
 */
const CHAT_FIRST_MS = 350

/** People in a narrow window: how one is found oneself, and how others are. */
export function ContactsTabScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { showAlert } = useAppAlert()
  const { searchContacts } = useMessenger()
  // The initializer runs once, so the typed text, the timer and the count of runs outlive renders.
  // Calling createPeopleSearch in the body would begin an empty search on each render.
  const [search] = useState(() => createPeopleSearch({ search: searchContacts }))
  // The function that show returns becomes the effect's cleanup: leaving the screen clears the
  // waiting timer and makes a late answer count for nothing.
  useEffect(() => search.show(), [search])
  const { text, phase } = useStore(search.store)
  const contacts = useMessengerState((state) => state.contacts)

  // The person is named by public handle, or by display name if that handle is empty. With
  // missingKeys at 0 the alert is left out and only the navigation happens.
  const { start, openingId } = useStartDirect({
    onStarted(person, { id, missingKeys }) {
      router.push('/chat/[id]', { id })
      if (!missingKeys) return
      const name = publicProfileHandle(person) || person.displayName
      const message = `${name} пока не открывал Talvek на устройстве. Вы уже можете писать; новые сообщения станут доступны ему после первого входа.`
      setTimeout(() => showAlert('Чат создан', message), CHAT_FIRST_MS)
    },
    onFailed: (error) => showAlert('Не удалось открыть чат', errorText(error, 'Проверьте соединение')),
  })

  // What was found last stays until the next answer is there.
  const people = phase === 'tooShort' ? [] : contacts
  // This chooses the text for an empty list only. While a question is on its way and there is
  // nobody to show, the hint about the shortest input stays.
  const isDone = phase === 'answered' || phase === 'failed'

  // Keys are handed to moveIntoList only once an answer is there; before that, key presses in the
  // field have no handler here.
  return (
    <div className={css.screen} onKeyDown={phase === 'answered' ? moveIntoList : undefined}>
      <header>
        <h1>{t('contacts.title')}</h1>
        <p>{t('phoneAuth.findPeopleHint')}</p>
      </header>
      <OwnCard />
      <SearchField
        label={t('phoneAuth.peopleSearch')}
        value={text}
        onChangeText={search.type}
        searching={phase === 'searching'}
      />
      <PhoneContactsPanel compact />
      {people.length ? (
        <ul className={css.list}>
          {people.map((person) => (
            <li key={person.id}>
              <PersonRow
                roomy
                person={person}
                opening={person.id === openingId}
                disabled={!!openingId}
                onPress={() => void start(person)}
              />
              <Button
                look="plain"
                icon={peopleOutline}
                className={css.group}
                onPress={() =>
                  router.push('/new-group', {
                    memberId: person.id,
                    memberHandle: person.handle,
                    memberName: person.displayName,
                  })
                }
              >
                {t('contacts.addGroup')}
              </Button>
            </li>
          ))}
        </ul>
      ) : (
        <div className={css.nobody} role="status">
          <Icon icon={personAddOutline} size={32} />
          <p>{t(isDone ? 'contacts.notFound' : 'contacts.minChars')}</p>
        </div>
      )}
    </div>
  )
}

/**
 * Works without a signed-in user as well: the picture's label is then "?". The caption above the
 * identifier depends on whether the handle is an automatic one made for a phone number.
 */
function OwnCard() {
  const { t } = useTranslation()
  const { user } = useAuth()
  return (
    <section className={css.own}>
      <Avatar size={46} label={user?.displayName ?? '?'} uri={user?.avatarUrl} online />
      <div className={css.text}>
        <small>{t(hasAutomaticPhoneHandle(user) ? 'phoneAuth.phoneLabel' : 'contacts.yourId')}</small>
        <b className={css.cut}>{ownProfileIdentifier(user)}</b>
      </div>
      <span className={css.ready}>{t('contacts.ready')}</span>
    </section>
  )
}
