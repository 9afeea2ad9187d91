/** What the page keeps in the key-value store. */
export const storageKeys = {
  theme: 'ruvo.preferences.theme.v1',
  language: 'ruvo.preferences.language.v1',
  linkPreviews: 'ruvo.preferences.link-previews.v1',
  /** A link that somebody opened before they had signed in. */
  pendingRoute: 'talvek.cloud.pending-route.v1',
  /** How much room bots and channels take above the chats. */
  shortcutsHeight: 'talvek.cloud.shortcuts-height.v1',
  passwordOffered: (userId: string) => `ruvo.profile.password-prompt.v1.${userId}`,
  /** What the AI platform keeps for one person, and what was there before when it couldn't be read. */
  aiWorkspace: (owner: string) => `ruvo.ai-platform.workspace.v2.${owner}`,
  aiWorkspaceUnreadable: (owner: string) => `ruvo.ai-platform.workspace.unreadable.${owner}`,
} as const
