/*
 * Creates a room with agents from a single page: a title that is already filled in and, if wanted,
 * some people. Creating runs in a fixed order: the room, a greeting in the Brain's name, a word
 * about missing keys, then the chat takes this screen's place. The card at the top leads to the
 * longer way with steps instead.
 */
import { shieldCheckmarkOutline, sparkles } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useMessenger, type Profile } from '../../../messaging/index.ts'
import { Page } from '../../../page/layout/Page.tsx'
import { useRouter } from '../../../page/navigation/index.ts'
import { ChosenPeople } from '../../../people/groups/new/ChosenPeople.tsx'
import { PeopleToChoose } from '../../../people/groups/new/PeopleToChoose.tsx'
import { Notice } from '../../../people/parts/Notice.tsx'
import { errorText } from '../../../ui/errorText.ts'
import { TextField, useAppAlert } from '../../../ui/index.ts'
import { PrimaryButton } from '../../kit/index.ts'
import { brainAgent } from '../../brain/brainAgent.ts'
import { useChatAhead } from '../parts/useChatAhead.ts'
import css from './NewAiRoomScreen.module.css'
import { TeamAbilities, TeamCard } from './Team.tsx'

/** A room with agents in a moment: a name, people if one likes, and there it is. */
export function NewAiRoomScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { createAiRoom, sendAgentText } = useMessenger()
  const { showAlert } = useAppAlert()
  // Kept from the first render, so that the title can be compared with it later. As long as both
  // are equal the field is marked with `data-proposed`, and typing the same words again brings the
  // mark back.
  const [proposed] = useState(() => t('aiRoom.defaultTitle'))
  const [title, setTitle] = useState(proposed)
  const [chosen, setChosen] = useState<readonly Profile[]>([])
  const [isCreating, setIsCreating] = useState(false)
  useChatAhead()

  // Serves both the list to choose from and the remove button of those chosen. Works on the latest
  // state rather than the rendered one, so quick presses don't undo each other.
  const toggle = (person: Profile) =>
    setChosen((people) => {
      // Filtering tells whether the person was in: with A and B chosen, pressing B leaves one of
      // two, so the shorter list is taken; pressing C leaves two of two, so C is added at the end.
      const others = people.filter(({ id }) => id !== person.id)
      return others.length < people.length ? others : [...people, person]
    })

  async function create() {
    setIsCreating(true)
    try {
      const { id, missingKeys } = await createAiRoom(
        title.trim(),
        chosen.map((person) => person.id),
      )
      await sendAgentText(id, t('aiRoom.welcome'), brainAgent(t)).catch(() => {}) // a room without a greeting is one, too
      // A count of 0 is falsy and shows nothing. The alert isn't waited for, the chat opens right
      // after.
      if (missingKeys) showAlert(t('aiRoom.createdTitle'), t('aiRoom.missingKeys', { count: missingKeys }))
      router.replace('/chat/[id]', { id })
    } catch (error) {
      showAlert(t('aiRoom.errorTitle'), errorText(error, t('aiRoom.errorHint')))
      // Only a failure frees the button again. After success it stays busy while the chat replaces
      // this screen, so a second press can't make a second room.
      setIsCreating(false)
    }
  }

  // The field takes the focus at once and selects its whole text, so the first key typed replaces
  // the proposed title. A title of spaces alone keeps the button disabled, matching the trim in
  // `create`.
  return (
    <Page title={t('aiRoom.newTitle')}>
      <TeamCard onPress={() => router.replace('/ai-rooms/create')} />
      <TextField
        autoFocus
        label={t('aiRoom.titleLabel')}
        placeholder={t('aiRoom.titlePlaceholder')}
        maxLength={80}
        className={css.name}
        data-proposed={title === proposed || undefined}
        value={title}
        onFocus={({ target }) => target.select()}
        onChangeText={setTitle}
      />
      <TeamAbilities />
      {chosen.length > 0 && (
        <ChosenPeople
          title={t('aiRoom.selected', { count: chosen.length })}
          people={chosen}
          onRemove={toggle}
        />
      )}
      <PeopleToChoose
        chosen={chosen}
        onToggle={toggle}
        words={{
          title: t('aiRoom.participants'),
          search: t('aiRoom.searchPlaceholder'),
          nobody: t('aiRoom.nobody'),
          nobodyHint: t('aiRoom.nobodyHint'),
        }}
      />
      <Notice icon={shieldCheckmarkOutline} title={t('aiRoom.privacyTitle')} text={t('aiRoom.privacyHint')} />
      <footer className={css.footer}>
        <PrimaryButton
          icon={sparkles}
          label={t('aiRoom.create')}
          busy={isCreating}
          disabled={!title.trim()}
          onPress={() => void create()}
        />
      </footer>
    </Page>
  )
}
