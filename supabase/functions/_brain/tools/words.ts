// The tools by which an agent speaks to the task itself, not to the world.
import { z } from 'zod'
import { workflowForm } from './workflowForm.ts'

/**
 * `options` has to be there even when the person is to write: it has an upper bound of 12 and no
 * lower one, so an empty list means a free answer. The "two to five" is asked for in the
 * description alone; the schema also takes one option or twelve.
 */
export const ask = {
  description:
    'Asks the person something without which you cannot go on. Give two to five options when the answer is a choice, none when they should write. Never ask for passwords or keys.',
  input: z.object({
    questions: z
      .array(
        z.object({
          question: z.string().min(1).max(2000),
          several: z.boolean().optional().describe('Whether several options may be chosen.'),
          options: z
            .array(
              z.object({
                label: z.string().min(1).max(300),
                description: z.string().max(1000).optional(),
                recommended: z.boolean().optional(),
              }),
            )
            .max(12),
          ownAnswer: z.boolean().optional().describe('False forbids an answer in their own words.'),
        }),
      )
      .min(1)
      .max(5),
  }),
}

/**
 * The schema checks the shape: one to twelve steps, each with a `tools` list that may be empty.
 * `agentId` and the tool names are free strings, so a parsed plan doesn't prove that such an agent
 * or tool exists.
 */
export const plan = {
  description:
    'Splits larger work into steps, each done by the agent of this room who knows most about it. Use it when several agents or several tools are needed; answer small requests yourself. You get the results of all steps and write the final answer from them.',
  input: z.object({
    summary: z.string().min(1).max(500),
    steps: z
      .array(
        z.object({
          title: z.string().min(1).max(200),
          objective: z.string().min(1).max(4000),
          agentId: z.string().max(100).describe('The id of an agent of this room, or "ruvo-brain".'),
          tools: z.array(z.string().max(100)).max(20).describe('Names of the tools that the step needs.'),
        }),
      )
      .min(1)
      .max(12),
  }),
}

/**
 * The schema bounds the kind and the length, 1 to 500 characters; what the text may say is asked
 * for in the description.
 */
export const remember = {
  description:
    'Remembers a lasting rule, goal or fact for later requests in this room, in your own words. Never secrets, never quotes of what people wrote. They can read and delete it.',
  input: z.object({ kind: z.enum(['rule', 'goal', 'fact']), text: z.string().min(1).max(500) }),
}

/**
 * Its input is the shared workflowForm, so a change there alters both what a model has to send and
 * the SaveWorkflow type.
 */
export const save_workflow = {
  description:
    'Replaces the lasting plan of this room, by which its agents also work on a schedule. Only when people want that plan changed; for the request at hand use "plan". A person sees the new one and agrees, or not.',
  input: workflowForm,
}

/**
 * The keys come from the constants' own names, which is why `save_workflow` has an underscore:
 * renaming a constant renames its key here.
 */
export const words = { ask, plan, remember, save_workflow }
/**
 * These types are inferred from the schemas and follow each change by themselves. Optional fields
 * such as `several` may be undefined.
 */
export type Ask = z.infer<typeof ask.input>
export type Plan = z.infer<typeof plan.input>
export type Remember = z.infer<typeof remember.input>
export type SaveWorkflow = z.infer<typeof workflowForm>
