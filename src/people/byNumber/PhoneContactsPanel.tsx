/*
 * Shows the people found by phone number, with a button to write to each and, in the full form,
 * the settings for being found. The outer component decides whether there is anybody to show this
 * for; the inner one creates the contacts store and keeps it fresh while mounted. Settings and the
 * list read that same store, so a change in one place shows in the others, and its error line
 * serves failed chats as well as failed changes.
 */
import { chatbubbleOutline, peopleOutline, personAddOutline } from 'ionicons/icons'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useAccounts, useAuth, type PhoneAuth } from '../../accounts/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { appState } from '../../page/appState.ts'
import { useRouter } from '../../page/navigation/index.ts'
import {
  AppSwitch,
  Avatar,
  Button,
  discColor,
  ErrorLine,
  HapticPressable,
  Icon,
  IconButton,
  Spinner,
} from '../../ui/index.ts'
import { useStartDirect } from '../search/useStartDirect.ts'
import { phoneContactsAvailable } from './addressBook.ts'
import { createPhoneContacts, type PhoneContacts } from './phoneContacts.ts'
import css from './PhoneContactsPanel.module.css'

type Props = {
  /** Only the people, above others that were found. */
  compact?: boolean
  /** Takes over once a chat is open. */
  onOpenChat?: (conversationId: string) => void
}

/** People whose phone numbers one has. Nothing for whoever has no number of their own. */
export function PhoneContactsPanel(props: Props) {
  const { phone } = useAccounts()
  const { user } = useAuth()
  // Accounts may come without phone sign-in, and a person may have no number; either way nothing
  // is mounted and nothing is asked of the service.
  if (!phone || !user?.phone) return null
  // Another person or another number gives a new key, so the panel starts over with an empty store
  // and doesn't show the matches of the one before.
  return <Panel key={`${user.id} ${user.phone}`} {...props} phone={phone} userId={user.id} />
}

function Panel({ compact = false, onOpenChat, phone, userId }: Props & { phone: PhoneAuth; userId: string }) {
  const { t } = useTranslation()
  // The initializer runs once for each mount, so later values of these props wouldn't reach the
  // store; the key set above makes a new panel when the person changes.
  const [contacts] = useState(() => createPhoneContacts({ phone, userId, appState }))
  // follow returns the function that stops it, which React calls as the cleanup on unmount.
  useEffect(() => contacts.follow(), [contacts])
  const { matches, isBusy, error } = useStore(contacts.store)
  // Stands after the hooks, so loading goes on while nothing is shown and the people appear once
  // an answer brings some. Until then the compact form shows no spinner and no error either.
  if (compact && !matches.length) return null

  return (
    <section className={compact ? css.compact : css.panel}>
      {!compact && <Settings contacts={contacts} />}
      {isBusy && (
        <p className={css.busy}>
          <Spinner />
        </p>
      )}
      {error && <ErrorLine>{error}</ErrorLine>}
      <People contacts={contacts} onOpenChat={onOpenChat} />
      {!compact && !matches.length && <p className={css.hint}>{t('phoneAuth.contactsEmpty')}</p>}
    </section>
  )
}

/**
 * The switch shows the value from the store, which changes only when the service has answered, so
 * a failed change leaves it where it was. All three actions are disabled while one is running,
 * since the store drops a second change instead of queueing it.
 */
function Settings({ contacts }: { contacts: PhoneContacts }) {
  const { t } = useTranslation()
  const { discoverable, isBusy } = useStore(contacts.store)
  return (
    <>
      <header className={css.heading}>
        <span className={css.tile}>
          <Icon icon={peopleOutline} />
        </span>
        <h2>{t('phoneAuth.contactsTitle')}</h2>
      </header>
      <p className={css.hint}>{t('phoneAuth.contactsHint')}</p>
      <div className={css.choice}>
        <span>{t('phoneAuth.discoverable')}</span>
        <AppSwitch
          value={discoverable}
          onValueChange={(next) => void contacts.setDiscoverable(next)}
          disabled={isBusy}
          accessibilityLabel={t('phoneAuth.discoverable')}
        />
      </div>
      {phoneContactsAvailable() ? (
        <Button icon={personAddOutline} disabled={isBusy} onPress={() => void contacts.sync()}>
          {t('phoneAuth.contactsAllow')}
        </Button>
      ) : (
        <p className={css.hint}>{t('phoneAuth.contactsUnavailable')}</p>
      )}
      <HapticPressable className={css.remove} disabled={isBusy} onPress={() => void contacts.remove()}>
        {t('phoneAuth.removeContacts')}
      </HapticPressable>
    </>
  )
}

function People({ contacts, onOpenChat }: { contacts: PhoneContacts } & Pick<Props, 'onOpenChat'>) {
  const { t } = useTranslation()
  const router = useRouter()
  const { matches } = useStore(contacts.store)
  // openingId names the person whose chat is being opened: that row shows a spinner, and the
  // buttons of the others are disabled until it is done.
  const { start, openingId } = useStartDirect({
    onStarted(_person, { id }) {
      // A caller that passes onOpenChat does the navigation itself; otherwise the chat's own page
      // is pushed.
      if (onOpenChat) onOpenChat(id)
      else router.push('/chat/[id]', { id })
    },
    // Goes into the contacts store, because the panel above draws its error line from there.
    onFailed: () => contacts.store.setState({ error: t('phoneAuth.errors.unavailable') }),
  })

  // No `li`: Enter in a search above takes the first of these, and means somebody who was found.
  return (
    <div className={css.people} role="list">
      {matches.map(({ user_id: id, phone, name }) => (
        <div key={id} className={css.row} role="listitem">
          <Avatar size={44} label={name} backgroundColor={discColor(id)} />
          <p className={css.person}>
            <b className={css.name}>{name}</b>
            <span className={css.note}>{phone}</span>
            <span className={css.note}>{t('phoneAuth.fromContacts')}</span>
          </p>
          {openingId === id ? (
            <span className={css.opening}>
              <Spinner />
            </span>
          ) : (
            <IconButton
              icon={chatbubbleOutline}
              label={t('phoneAuth.writeTo', { name })}
              className={css.write}
              disabled={!!openingId}
              onPress={() => {
                // Removes the message of an earlier failure, which would otherwise stay beside the
                // new attempt.
                contacts.store.setState({ error: undefined })
                void start({ id, handle: '', displayName: name })
              }}
            />
          )}
        </div>
      ))}
    </div>
  )
}
