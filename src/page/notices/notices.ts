export type NoticeOptions = {
  body: string
  tag: string
  /** Stays on screen until somebody acts. */
  requireInteraction?: boolean
  /** Appears without the system's sound. */
  silent?: boolean
}

/** What the system shows; the page's own notices fit as they are. */
type ShownNotice = {
  close(): void
  addEventListener(type: 'click' | 'close', listener: () => void): void
}

type Environment = {
  /** Asks for consent when nobody has been asked yet. */
  allowed: () => Promise<boolean>
  show: (title: string, options: NoticeOptions) => ShownNotice
  /** The window is visible and has the input focus. */
  isFocused: () => boolean
  focusWindow: () => void
  openChat: (conversationId: string) => void
}

type MessageNotice = { conversationId: string; senderName: string; preview: string; soundMuted: boolean }
type CallNotice = { callId: string; title: string; body: string }
type MissedCallNotice = {
  callId: string
  conversationId: string
  body: string
  /** Whether the state that raised the notice still holds. */
  isCurrent: () => boolean
}

export type Notices = ReturnType<typeof createNotices>

/** The notices of the system's own centre: one for each chat, one for each ringing call. */
export function createNotices({ allowed, show, isFocused, focusWindow, openChat }: Environment) {
  const chats = new Map<string, ShownNotice>()
  const calls = new Map<string, ShownNotice>()
  let activeChat: string | null = null

  function forget(shelf: Map<string, ShownNotice>, id: string) {
    shelf.get(id)?.close()
    shelf.delete(id)
  }

  function put(
    shelf: Map<string, ShownNotice>,
    id: string,
    title: string,
    options: NoticeOptions,
    onClick: () => void,
  ) {
    forget(shelf, id)
    const notice = show(title, options)
    notice.addEventListener('click', () => {
      forget(shelf, id)
      onClick()
    })
    notice.addEventListener('close', () => {
      if (shelf.get(id) === notice) shelf.delete(id)
    })
    shelf.set(id, notice)
  }

  const isConversationOpen = (id: string | null | undefined) => !!id && id === activeChat && isFocused()
  const dismiss = (conversationId: string) => forget(chats, conversationId)

  return {
    isConversationOpen,
    activeConversation: () => activeChat,
    dismiss,

    setActiveConversation(conversationId: string | null) {
      activeChat = conversationId
      if (!conversationId) return
      dismiss(conversationId)
      // A notice that was on its way when the chat opened appears a moment later.
      for (const delay of [350, 1_200])
        setTimeout(() => isConversationOpen(conversationId) && dismiss(conversationId), delay)
    },

    async messageArrived({ conversationId, senderName, preview, soundMuted }: MessageNotice) {
      if (isFocused() || !(await allowed())) return
      const body = preview.trim() || 'Новое сообщение'
      const options = { body, tag: `message-${conversationId}`, silent: soundMuted }
      put(chats, conversationId, senderName.trim() || 'Talvek', options, () => {
        focusWindow()
        openChat(conversationId)
      })
    },

    async callArrived({ callId, title, body }: CallNotice) {
      if (isFocused() || !(await allowed())) return
      const options = { body, tag: `call-${callId}`, requireInteraction: true }
      put(calls, callId, title.trim() || 'Talvek', options, focusWindow)
    },

    async callMissed({ callId, conversationId, body, isCurrent }: MissedCallNotice) {
      if (isConversationOpen(conversationId) || !(await allowed()) || !isCurrent()) return
      put(chats, conversationId, 'Talvek', { body, tag: `missed-call-${callId}` }, () => {
        if (!isCurrent()) return
        focusWindow()
        openChat(conversationId)
      })
    },

    /** Without an id: every ringing call. */
    dismissCall(callId?: string) {
      for (const id of callId === undefined ? [...calls.keys()] : [callId]) forget(calls, id)
    },
  }
}
