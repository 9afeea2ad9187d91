/*
 * Shows the chosen people as a strip of chips, each of which asks to remove its person when
 * pressed. The strip holds no state: the caller passes people and reacts to onRemove.
 */
import { close } from 'ionicons/icons'
import type { Profile } from '../../../messaging/index.ts'
import { Avatar, discColor, HapticPressable, Icon } from '../../../ui/index.ts'
import css from './ChosenPeople.module.css'

type Props = { title?: string; people: readonly Profile[]; onRemove: (person: Profile) => void }

/**
 * people is destructured ahead of title because the default caption reads its length.
 */
export const ChosenPeople = ({ people, title = `ВЫБРАНО · ${people.length}`, onRemove }: Props) => (
  <section className={css.chosen}>
    <h2 className={css.caption}>{title}</h2>
    <ul className={css.strip}>
      {people.map((person) => (
        <li key={person.id} ref={showNewest}>
          <HapticPressable className={css.person} onPress={() => onRemove(person)}>
            <Avatar
              size={40}
              label={person.displayName}
              uri={person.avatarUrl}
              backgroundColor={discColor(person.id)}
            />
            <span className={css.cross}>
              <Icon icon={close} size={12} />
            </span>
            <span className={css.name}>{person.displayName}</span>
          </HapticPressable>
        </li>
      ))}
    </ul>
  </section>
)

/** Whoever is chosen last is in sight, however many there are. */
function showNewest(chip: HTMLLIElement | null) {
  // React calls this with the element on mount and with null on unmount. The function is the same
  // on each render, so re-rendering doesn't scroll the strip again.
  if (chip) chip.parentElement!.scrollLeft = chip.offsetLeft
}
