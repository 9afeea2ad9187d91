/*
 * Draws one found person as a single pressable row, in a compact or a roomy form. It keeps no
 * state: the parent says whether this person's chat is being opened and whether presses are
 * accepted, and gets the press back through onPress.
 */
import { chatbubbleOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { publicProfileHandle, type Profile } from '../../messaging/index.ts'
import { Avatar, discColor, HapticPressable, Icon, Spinner } from '../../ui/index.ts'
import css from './PersonRow.module.css'

type Props = {
  person: Profile
  /**
   * True for the one row whose chat is under way; it swaps the chat icon for a spinner.
   */
  opening: boolean
  /**
   * Set apart from opening because the lists block all their rows while one chat is being opened.
   */
  disabled: boolean
  onPress: () => void
  /** With room for a word about what a press does. */
  roomy?: boolean
}

/** Somebody who was found; a press opens the chat with them. */
export function PersonRow({ person, opening, disabled, onPress, roomy = false }: Props) {
  const { t } = useTranslation()
  // May be empty, and the line for it is then left out.
  const handle = publicProfileHandle(person)
  return (
    <HapticPressable
      className={roomy ? css.roomy : css.row}
      aria-label={`${t('contacts.openDirect')}: ${person.displayName}`}
      disabled={disabled}
      onPress={onPress}
    >
      <Avatar
        size={roomy ? 50 : 42}
        label={person.displayName}
        uri={person.avatarUrl}
        backgroundColor={discColor(person.id)}
      />
      <span className={css.text}>
        <b className={css.name}>{person.displayName}</b>
        {handle && <span className={css.note}>{handle}</span>}
        {roomy && <span className={css.note}>{t('contacts.openDirect')}</span>}
      </span>
      <span className={css.end}>{opening ? <Spinner /> : <Icon icon={chatbubbleOutline} />}</span>
    </HapticPressable>
  )
}
