import { useEffect } from 'react'

/** A room's chat comes next: what agents add to it is fetched meanwhile, and doesn't appear in it piece by piece. */
export function useChatAhead() {
  useEffect(() => {
    import('../../chat/room/index.ts').catch(() => {}) // the chat tries again
  }, [])
}
