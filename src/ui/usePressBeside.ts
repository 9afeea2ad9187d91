import { useRef, type SyntheticEvent } from 'react'

const isBeside = ({ target, currentTarget }: SyntheticEvent) => target === currentTarget

/** For presses on an element beside all that lies in it. Whoever marks words there may let go of them outside. */
export function usePressBeside(run: () => void) {
  const beganBeside = useRef(false)
  return {
    onPointerDown(event: SyntheticEvent) {
      beganBeside.current = isBeside(event)
    },
    onClick(event: SyntheticEvent) {
      if (beganBeside.current && isBeside(event)) run()
    },
  }
}
