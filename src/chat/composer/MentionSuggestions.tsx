import { Avatar, discColor, HapticPressable } from '../../ui/index.ts'
import css from './MentionSuggestions.module.css'
import { useMentions } from './useMentions.ts'

/** Whom an "@" in a group may mean. */
export function MentionSuggestions() {
  const { members, choose } = useMentions()
  if (!members.length) return null

  return (
    <ul className={css.list}>
      {members.map((member) => (
        <li key={member.id}>
          <HapticPressable
            className={css.person}
            aria-label={`@${member.handle}`}
            onPointerDown={(event) => event.preventDefault()}
            onPress={() => choose(member)}
          >
            <Avatar
              size={34}
              label={member.displayName}
              uri={member.avatarUrl}
              backgroundColor={discColor(member.id)}
            />
            <span>
              <b>{member.displayName}</b>
              <small>@{member.handle}</small>
            </span>
          </HapticPressable>
        </li>
      ))}
    </ul>
  )
}
