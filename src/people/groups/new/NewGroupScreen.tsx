/*
 * Collects a title, an optional photo and people, then creates the group and opens its chat. The
 * form's values live here and are handed down: NewGroupTitle edits the title and photo, while
 * ChosenPeople and PeopleToChoose both call toggle on the same list. A title that isn't blank is
 * the one thing the button asks for, so a group can be submitted with nobody chosen.
 */
import { shieldCheckmarkOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useMessenger, type GroupPhoto, type Profile } from '../../../messaging/index.ts'
import { Page } from '../../../page/layout/Page.tsx'
import { useRouter, useScreenParams, type Params } from '../../../page/navigation/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { Button, useAppAlert } from '../../../ui/index.ts'
import { Notice } from '../../parts/Notice.tsx'
import { ChosenPeople } from './ChosenPeople.tsx'
import css from './NewGroupScreen.module.css'
import { NewGroupTitle } from './NewGroupTitle.tsx'
import { PeopleToChoose } from './PeopleToChoose.tsx'

export function NewGroupScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const params = useScreenParams()
  const { createGroup } = useMessenger()
  const { showAlert } = useAppAlert()
  const [title, setTitle] = useState('')
  const [photo, setPhoto] = useState<GroupPhoto>()
  // Read from the route on the first render only; later changes to params don't touch the list.
  const [chosen, setChosen] = useState(() => firstChosen(params))
  const [isCreating, setIsCreating] = useState(false)

  const toggle = (person: Profile) =>
    setChosen((people) => {
      // Fewer people left means the person was in the list and is taken out; otherwise they go at
      // the end. From [a, b], toggling b gives [a] and toggling c gives [a, b, c].
      const others = people.filter(({ id }) => id !== person.id)
      return others.length < people.length ? others : [...people, person]
    })

  async function create() {
    setIsCreating(true)
    try {
      const ids = chosen.map(({ id }) => id)
      const { id, missingKeys, avatarUploadFailed } = await createGroup(title.trim(), ids, photo)
      // The group exists from here on, so missing keys and a failed photo are told without
      // stopping the way to the chat.
      if (missingKeys) {
        showAlert(
          'Группа создана',
          `${missingKeys} участник(а) ещё не зарегистрировали устройство. Попросите их один раз открыть Talvek.`,
        )
      }
      if (avatarUploadFailed) showAlert(t('photos.uploadFailedTitle'), t('photos.groupCreatedWithoutPhoto'))
      router.replace('/chat/[id]', { id })
    } catch (error) {
      showAlert('Не удалось создать группу', errorText(error, 'Проверьте соединение'))
      // Released on failure alone, so after success the button stays busy until the chat takes
      // over.
      setIsCreating(false)
    }
  }

  return (
    <Page
      title="Новая группа"
      action={
        <Button busy={isCreating} disabled={!title.trim()} className={css.done} onPress={() => void create()}>
          Готово
        </Button>
      }
    >
      <NewGroupTitle
        title={title}
        onChangeTitle={setTitle}
        photo={photo}
        onChangePhoto={setPhoto}
        disabled={isCreating}
      />
      {/* One takes the place of the other, so that nobody's row moves away from under the pointer. */}
      <div className={css.steady}>
        {chosen.length ? (
          <ChosenPeople people={chosen} onRemove={toggle} />
        ) : (
          <Notice
            icon={shieldCheckmarkOutline}
            title="Отдельный ключ группы"
            text="Talvek зашифрует его для каждого устройства участников."
          />
        )}
      </div>
      <PeopleToChoose chosen={chosen} onToggle={toggle} />
    </Page>
  )
}

/** Whoever comes from a person brings them along. */
function firstChosen({ memberId, memberHandle, memberName }: Params): readonly Profile[] {
  // The name falls back to the handle and then to a general word, so displayName is never empty:
  // with the handle 'ann' and no name, both fields are 'ann'.
  if (!memberId) return []
  return [
    { id: memberId, handle: memberHandle || 'user', displayName: memberName || memberHandle || 'Участник' },
  ]
}
