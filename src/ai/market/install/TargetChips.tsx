/*
 * Shows the places for an installation as chips and marks the current one, or offers to create a
 * room where there are none.
 */
import { add, chatbubblesOutline, folderOpenOutline } from 'ionicons/icons'
import { AppChip, Chips } from '../../kit/index.ts'
import { isSame, type Target } from './targets.ts'

type Props = {
  targets: readonly Target[]
  /**
   * Compared by type and id through isSame, so a renamed room stays marked.
   */
  value: Target | undefined
  /** Missing where there is nothing to choose. */
  onChange: ((target: Target) => void) | undefined
  onCreate: () => void
}

/**
 * The key joins type and id because a room and a project may share an id. Without onChange the
 * chips get no onPress either.
 */
export const TargetChips = ({ targets, value, onChange, onCreate }: Props) => (
  <Chips>
    {targets.map((target) => (
      <AppChip
        key={target.type + target.id}
        icon={target.type === 'room' ? chatbubblesOutline : folderOpenOutline}
        label={target.name}
        active={isSame(value, target)}
        onPress={onChange && (() => onChange(target))}
      />
    ))}
    {!targets.length && <AppChip icon={add} label="Создать AI-комнату" onPress={onCreate} />}
  </Chips>
)
