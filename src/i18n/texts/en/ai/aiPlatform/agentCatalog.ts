/*
 * Gives the English name, description and role of each official agent, grouped under the agent's
 * identifier.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * The keys are identifiers, not text, and stay the same in every language; their hyphens make the
 * quotes necessary. The video-agent description names two generators that modelCatalog also
 * describes, under gemini_omni_flash and kling3.0_pro, so a change of generators touches both
 * places.
 */
export const agentCatalog: AiTexts['aiPlatform']['agentCatalog'] = {
  'marketing-manager': {
    name: 'Marketing Manager',
    description: 'Strategy, growth and team coordination',
    role: 'Lead marketing coordinator',
  },
  'analytics-agent': {
    name: 'Analytics Agent',
    description: 'KPI, reports and anomaly detection',
    role: 'Analytics and reporting specialist',
  },
  'creative-agent': {
    name: 'Creative Agent',
    description: 'Ideas, copy, hooks and creative briefs',
    role: 'Creative and content specialist',
  },
  'video-agent': {
    name: 'Video Agent',
    description: 'Creates the final approved video with Gemini Omni Flash or Kling 3.0 Pro',
    role: 'Final video generation specialist',
  },
  'ads-operator': {
    name: 'Ads Operator',
    description: 'Campaign drafts and safe ad operations',
    role: 'Advertising operations specialist',
  },
  'content-planner': {
    name: 'Content Planner',
    description: 'Content plans and publishing schedule',
    role: 'Editorial planning specialist',
  },
  'support-agent': {
    name: 'Support Agent',
    description: 'Fast support replies and ticket triage',
    role: 'Customer support specialist',
  },
}
