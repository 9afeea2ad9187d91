/*
 * Shows the people picked so far in a strip that scrolls sideways, with their number above it. A
 * press on a person passes them to onRemove; the strip changes once the caller hands in a new
 * list.
 */
import { close } from 'ionicons/icons'
import { useEffect, useRef } from 'react'
import { Avatar, discColor, HapticPressable, Icon } from '../../frame/ui/index.ts'
import type { Profile } from '../../messaging/index.ts'
import css from './ChosenPeople.module.css'

type Props = { people: readonly Profile[]; onRemove: (person: Profile) => void }

export function ChosenPeople({ people, onRemove }: Props) {
  const strip = useRef<HTMLUListElement>(null)
  // Watching the last id, not the list, keeps the strip still when an earlier person goes: a, b, c
  // without a still ends in c.
  const newest = people.at(-1)?.id
  useEffect(() => {
    // The browser limits scrollLeft to the furthest offset, so the full width means the end.
    strip.current!.scrollLeft = strip.current!.scrollWidth
  }, [newest])
  return (
    <section className={css.chosen}>
      <h2 className={css.caption}>ВЫБРАНО · {people.length}</h2>
      <ul ref={strip} className={css.strip}>
        {people.map((person) => (
          <li key={person.id}>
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
}
