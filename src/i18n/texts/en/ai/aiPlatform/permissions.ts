/*
 * Gives the English wording of the permissions screen, both the simple mode and the matrix of
 * actions and modes.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * Some names occur at two levels with their own text: messages is "Send messages",
 * actions.messages is "Messages". Modes are state codes, hence read_only.
 */
export const permissions: AiTexts['aiPlatform']['permissions'] = {
  title: 'Permissions',
  subtitle: 'Backend-enforced control',
  simple: 'Simple mode',
  advanced: 'Advanced permission matrix',
  intersection: 'Effective access is the intersection of project, room, agent and task policies.',
  danger: 'Dangerous actions never bypass a separate confirmation.',
  read: 'Read data',
  analyze: 'Analyze',
  drafts: 'Create drafts',
  messages: 'Send messages',
  browser: 'Browser actions',
  approval: 'Approval',
  modes: {
    auto: 'Auto',
    approval: 'Approval',
    read_only: 'Read only',
    blocked: 'Blocked',
  },
  actions: {
    projectData: 'Project data',
    campaignDrafts: 'Campaign drafts',
    campaignChanges: 'Campaign changes',
    messages: 'Messages',
    browser: 'Browser actions',
    payments: 'Payments',
  },
}
