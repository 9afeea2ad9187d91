/*
 * Shows the known video generators as chips and marks the one whose id equals `value`; an
 * undefined `value` marks none. Without `onChange` the chips get no `onPress`, rather than one
 * that does nothing.
 */
import { videocamOutline } from 'ionicons/icons'
import { VIDEO_GENERATOR_OPTIONS } from '../data/index.ts'
import { AppChip, Chips } from '../kit/index.ts'

type Props = {
  value: string | undefined
  /** Without it they only tell. */
  onChange: ((id: string) => void) | undefined
}

export const VideoGeneratorChips = ({ value, onChange }: Props) => (
  <Chips>
    {VIDEO_GENERATOR_OPTIONS.map(({ id, name }) => (
      <AppChip
        key={id}
        icon={videocamOutline}
        label={name}
        active={id === value}
        onPress={onChange && (() => onChange(id))}
      />
    ))}
  </Chips>
)
