/*
 * Defines the shape of a room's lasting plan: a trigger and 2 to 20 steps that refer to each other
 * by key. The form of the keys, their order and the closing "brain_verify" stand only in
 * descriptions, so parsing doesn't prove them.
 */
import { z } from 'zod'

/**
 * `.max` returns a new schema, so the limits set below leave this one as it is, and `dependsOn`
 * stays unbounded.
 */
const texts = z.array(z.string())

/** The lasting plan of a room, as a model proposes it. */
export const workflowForm = z.object({
  title: z.string(),
  goal: z.string(),
  description: z.string(),
  trigger: z.object({
    type: z.enum(['manual', 'schedule', 'event']),
    schedule: z.string().optional(),
    event: z.string().optional(),
  }),
  steps: z
    .array(
      z.object({
        key: z
          .string()
          .describe('Lower-case letters, digits, "_" or "-", first a letter. The last is "brain_verify".'),
        title: z.string(),
        objective: z.string(),
        agentId: z.string().describe('One of agentIds; empty in "brain_verify" alone.'),
        dependsOn: texts.describe('Keys of earlier steps.'),
        requiredCapabilities: texts.max(20),
        connectionTypes: texts.max(12).describe('Of the chosen connectionTypes.'),
        toolKeys: texts.max(20),
        risk: z.enum(['low', 'medium', 'high']),
        approval: z.enum(['automatic', 'confirm', 'inherit', 'forbidden']),
        waitingFor: z.enum(['none', 'user_input', 'event', 'approval', 'connection']),
      }),
    )
    .min(2)
    .max(20),
})
