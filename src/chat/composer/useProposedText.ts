import { useEffect } from 'react'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'
import type { ChatView } from '../view.ts'

/** What another screen has ready to be said here stands in the field, once: whoever came decides. */
export function useProposedText({ draft }: Pick<ChatView, 'draft'>) {
  const router = useRouter()
  const { text } = useScreenParams()
  useEffect(() => {
    if (!text) return
    draft.insert(text, 0, 0)
    router.setParams({ text: undefined })
  }, [draft, router, text])
}
