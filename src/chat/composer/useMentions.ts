/*
 * Watches the draft for an "@" query at the caret and turns it into suggestions from the group's
 * members and the opened room's agents; the one chosen is written back into the draft. Outside a
 * group, or while the draft is in editing, the list stays empty.
 */
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'

import type { OpenAiRoom } from '../../ai/chat/room/index.ts'
import { useConversation } from '../../messaging/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import { mentionedBy, mentionQueryAt, type Addressee } from './mentions.ts'

const NOBODY: readonly Addressee[] = []
/**
 * Made once, so that without an opened room each render subscribes to the same empty store.
 */
const noAgents: OpenAiRoom['agents'] = createStore(() => [])

/** Whom the "@" before the caret may mean, and how one of them is put in its place. */
export function useMentions() {
  const { draft, aiRoom, conversationId, userId } = useChat()
  const conversation = useConversation(conversationId)
  const agents = useStore(useSlice(aiRoom, ({ opened }) => opened?.room.agents) ?? noAgents)
  const query = useSlice(draft, ({ text, caret, editing }) =>
    editing ? undefined : mentionQueryAt(text, caret)?.query,
  )
  const isOpen = query !== undefined && conversation?.type === 'group'

  return {
    suggestions: isOpen ? mentionedBy(query, conversation.members, agents, userId) : NOBODY,
    choose({ handle }: Addressee) {
      // Read afresh at the press: text and caret may differ from those last drawn, and without a
      // mention there nothing is inserted.
      const { text, caret } = draft.store.getState()
      const mention = mentionQueryAt(text, caret)
      if (mention) draft.insert(`@${handle} `, mention.start, mention.end)
    },
  }
}
