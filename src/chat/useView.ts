/*
 * Gives React the view of the open chat and replaces it when the conversation or the user changes.
 * The page's services are gathered from hooks and handed over once, when a view is made.
 */
import { useState } from 'react'

import { useAuth } from '../accounts/index.ts'
import { useLoadAi } from '../ai/AiProvider.tsx'
import { useCallHistories, useCalls } from '../calls/index.ts'
import { useMessenger } from '../messaging/index.ts'
import { appState } from '../page/appState.ts'
import { AI_PLATFORM_ENABLED } from '../page/navigation/switches.ts'
import { notices } from '../page/notices/index.ts'
import { useAppAlert } from '../ui/index.ts'
import { playSendSound } from './composer/sendSound.ts'
import { createChatView, type ChatView } from './view.ts'

/** Switched off, the platform isn't even asked for. */
const useAiRooms: typeof useLoadAi = AI_PLATFORM_ENABLED ? useLoadAi : () => null

/** Another chat, or another person, gets a view of its own; coming back to one does too. */
export function useView(conversationId: string): ChatView {
  const messenger = useMessenger()
  const calls = useCalls()
  const loadCallHistories = useCallHistories()
  const loadAi = useAiRooms()
  const { showAlert } = useAppAlert()
  const userId = useAuth().user?.id ?? ''
  const open = () =>
    createChatView({
      conversationId,
      userId,
      messenger,
      calls,
      loadCallHistories,
      loadAi,
      notices,
      appState,
      showAlert,
      // Called on the clipboard object itself, since the method fails when it is detached from it.
      writeClipboard: (text) => navigator.clipboard.writeText(text),
      playSendSound,
      now: Date.now,
    })

  // React calls the function for the first render only.
  const [view, setView] = useState(open)
  if (view.conversationId === conversationId && view.userId === userId) return view
  const next = open()
  // Set while rendering, so React renders again at once; the ids then match, which ends the loop.
  setView(next)
  return next
}
