/*
 * Shows the profile of a person found among the members of the loaded chats. The id comes from the
 * screen's parameters, the store gives the person, and the handle is brought to one form before
 * the card and the copy button get it. While nobody matches, Missing takes the screen's place with
 * a way back. Nothing is requested here, so what can be shown depends on the conversations already
 * in the store.
 */
import {
  chatbubbleOutline,
  checkmark,
  copyOutline,
  personOutline,
  shieldCheckmarkOutline,
} from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { useMessengerState, type GroupMember } from '../../messaging/index.ts'
import { Page } from '../../page/layout/Page.tsx'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { Avatar, Button, discColor, useAppAlert, useCopy } from '../../ui/index.ts'
import { Missing } from '../parts/Missing.tsx'
import { Notice } from '../parts/Notice.tsx'
import css from './ContactProfileScreen.module.css'
import { lastActive } from './lastActive.ts'

/** Somebody one shares a chat with. */
export function ContactProfileScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { id } = useScreenParams()
  // Conversations are searched in their order and the first match ends the search, so for a person
  // who is in several chats the earliest one supplies name, picture and presence.
  const person = useMessengerState(({ conversations }) => {
    for (const { members } of conversations) {
      const found = members.find((member) => member.id === id)
      if (found) return found
    }
    return undefined
  })
  if (!person) {
    return (
      <Missing
        icon={personOutline}
        text={t('contactProfile.notFound')}
        wayOut={t('common.back')}
        onLeave={router.back}
      />
    )
  }

  const handle = person.handle.replace(/^@/, '')
  return (
    <Page title={t('contactProfile.title')} scrollId="ruvo-profile-scroll">
      <Card person={person} handle={handle} />
      <div className={css.actions}>
        <Button icon={chatbubbleOutline} onPress={router.back}>
          {t('contactProfile.message')}
        </Button>
        <CopyButton handle={handle} />
      </div>
      <section>
        {/* Not by the page's language: Turkish capitals would dot the "I" of an English word. */}
        <h2 className={css.caption}>{t('contactProfile.privacy').toUpperCase()}</h2>
        <Notice
          icon={shieldCheckmarkOutline}
          title={t('contactProfile.privateChat')}
          text={t('contactProfile.secureHint')}
        />
      </section>
    </Page>
  )
}

function Card({ person, handle }: { person: GroupMember; handle: string }) {
  const { t, language } = useTranslation()
  const { id, displayName, avatarUrl, isOnline = false, lastSeenAt } = person
  // An empty display name falls back to the handle too, which `??` would let through.
  const name = displayName || handle

  // Stays undefined for a missing, unreadable or 1970 time, and the line below the handle then
  // says offline instead of naming a moment.
  const seen = lastActive(lastSeenAt, language)
  return (
    <section className={`dark ${css.card}`}>
      <Avatar
        size={100}
        label={name}
        uri={avatarUrl}
        online={isOnline}
        backgroundColor={discColor(id)}
        ringColor="#fff"
      />
      <h2>{name}</h2>
      <p className={css.handle}>@{handle}</p>
      <p className={isOnline ? css.online : css.away}>
        {isOnline ? t('chat.online') : seen ? `${t('contactProfile.lastSeen')} ${seen}` : t('chat.offline')}
      </p>
    </section>
  )
}

/**
 * An empty handle is passed to copy as an empty string, so a lone "@" is not what gets copied.
 */
function CopyButton({ handle }: { handle: string }) {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  const { isCopied, copy } = useCopy({ onFailed: () => showAlert(t('contactProfile.copyFailed')) })
  return (
    <Button
      look="muted"
      icon={isCopied ? checkmark : copyOutline}
      onPress={() => void copy(handle && `@${handle}`)}
    >
      {t(isCopied ? 'contactProfile.copied' : 'contactProfile.copy')}
    </Button>
  )
}
