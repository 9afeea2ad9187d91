// What only a page can do, through its own functions and after a person has agreed there.
import { z } from 'zod'
import { connectionOf, proposing } from './tool.ts'
import type { ToolUse } from './tool.ts'

const connectionId = z.string().describe('The number of one of the connected services.')

const inRoom = (use: ToolUse) => {
  const { id, name, projectId } = connectionOf(use)
  return { projectId, roomId: use.room.id, connectionId: id, connectionName: name }
}

export const serverCommand = proposing({
  description:
    'Proposes one shell command for a connected server. A person reads it, runs it or not, and you see the output with the next request. Ends the work on this request.',
  input: z.object({ connectionId, command: z.string().min(1).max(8000), explanation: z.string().max(2000) }),
  summary: ({ command }) => command,
  propose({ command, explanation }, use) {
    const { connectionId, connectionName } = inRoom(use)
    return { terminalAction: { connectionId, connectionName, command, explanation } }
  },
})

export const repositoryCommit = proposing({
  description:
    'Proposes a change of a connected repository as a unified diff. A person reads it and has it committed, or not. Ends the work on this request.',
  input: z.object({
    connectionId,
    baseSha: z.string().regex(/^[0-9a-f]{40}$/),
    files: z
      .array(z.object({ path: z.string() }))
      .min(1)
      .max(100),
    unifiedDiff: z.string().min(1).max(400_000),
    summary: z.string().min(1).max(2000),
  }),
  summary: ({ summary }) => summary,
  propose: (change, use) => ({ developerAction: { ...change, ...inRoom(use) } }),
})

export const browserSubmit = proposing({
  description:
    'Proposes to fill in a form on a web site, for example a meter reading. A person checks every field before it is sent. Ends the work on this request.',
  input: z.object({
    provider: z.string().max(200),
    siteUrl: z.url({ protocol: /^https$/ }),
    siteTitle: z.string().max(200),
    fields: z
      .array(
        z.object({
          key: z.string().max(100),
          label: z.string().max(200),
          value: z.string().max(4000),
          sensitive: z.boolean(),
        }),
      )
      .max(40),
    missingFields: z.array(z.string().max(200)).max(40),
  }),
  summary: ({ siteTitle }) => siteTitle,
  propose: (form) => ({ browserAction: { kind: 'utility_submission', ...form } }),
})
