/*
 * Checks the names that models and tools go by: language models carry a prefix and lose a trailing
 * "preview", some ids have fixed names, and a workflow takes the translated word passed in.
 */
import { expect, test } from 'vitest'
import type { AgentModelRef } from '../../messaging/index.ts'
import { agentModelLabel } from './modelLabel.ts'

test.each<[AgentModelRef['kind'], string, string]>([
  ['llm', 'gemini-2.5-pro-preview', 'LLM · Gemini 2.5 pro'],
  ['llm', 'claude-sonnet-4-5', 'LLM · Claude Sonnet 4 5'],
  ['llm', 'latest', 'LLM · latest'],
  ['image', 'gpt_image', 'GPT image'],
  ['video', 'multi_shot_video', 'Runway Multi-Shot'],
  ['tool', 'ssh', 'Talvek SSH'],
  ['tool', 'workflow', 'Сценарий'],
  ['tool', 'other', 'Talvek Tool'],
])('%s %s is called %s', (kind, id, label) =>
  expect(agentModelLabel({ kind, provider: 'x', id }, 'Сценарий')).toBe(label),
)
