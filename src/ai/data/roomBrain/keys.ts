const keyOf =
  (name: string) =>
  (...ids: [userId: string, conversationId: string, id?: string]) =>
    `ruvo.brain.${name}.v1.${ids.map((id = '') => encodeURIComponent(id)).join('.')}`

/** What this computer remembers of a room's tasks; the id is that of a task. */
export const dismissedBrainTask = keyOf('dismissed')
/** Up to when somebody has decided on what agents proposed; the id is the kind of proposal. */
export const decidedProposals = keyOf('decided')
export const unheardMessages = keyOf('unheard')
