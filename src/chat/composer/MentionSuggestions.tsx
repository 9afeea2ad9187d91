/*
 * Lists the people whom useMentions suggests and hands the pressed one to its choose. An emoji,
 * where a person has one, takes the place of the name on the avatar and brings the soft
 * background; otherwise the colour comes from the id.
 */
import { Avatar, discColor, HapticPressable, sidewaysWheel } from '../../ui/index.ts'
import css from './MentionSuggestions.module.css'
import { useMentions } from './useMentions.ts'

/** Whom an "@" in a group may mean. */
export function MentionSuggestions() {
  // The message field calls the same hook, and its Tab key chooses the first suggestion.
  const { suggestions, choose } = useMentions()
  if (!suggestions.length) return null

  return (
    <ul ref={sidewaysWheel} className={css.list}>
      {suggestions.map((one) => (
        <li key={one.id}>
          <HapticPressable
            className={css.person}
            aria-label={`@${one.handle}`}
            onPointerDown={(event) => event.preventDefault()}
            onPress={() => choose(one)}
          >
            <Avatar
              size={34}
              label={one.emoji ?? one.displayName}
              uri={one.avatarUrl}
              backgroundColor={one.emoji ? 'var(--primarySoft)' : discColor(one.id)}
            />
            <span>
              <b>{one.displayName}</b>
              <small>
                @{one.handle}
                {one.about && ` · ${one.about}`}
              </small>
            </span>
          </HapticPressable>
        </li>
      ))}
    </ul>
  )
}
