import { z } from 'zod'
import type { ModelStrategy } from '../rules/forms.ts'

const text = z.string()
const form = z.discriminatedUnion('mode', [
  z.object({ mode: z.literal('auto') }),
  z.object({ mode: z.literal('dynamic') }),
  z.object({ mode: z.literal('fixed'), modelId: text }),
  z.object({ mode: z.literal('custom'), providerConnectionId: text, modelId: text }),
  z.object({
    mode: z.literal('routing'),
    routes: z.array(z.object({ taskType: text, modelId: text })),
  }),
])

/** People write these columns by themselves: what is no choice leaves the usual model. */
export const readStrategy = (value: unknown): ModelStrategy | null => form.safeParse(value).data ?? null
