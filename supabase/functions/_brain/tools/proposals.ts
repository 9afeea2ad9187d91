// What only a page can do, through its own functions and after a person has agreed there.
import { z } from 'zod'
import { connectionId, inRoom, proposing, ToolFailure } from './tool.ts'
import { addressesIn } from './webRead.ts'

/**
 * Nothing runs here: the command is only handed on as a terminal action, beside the connection it
 * is meant for.
 */
export const serverCommand = proposing({
  description:
    'Proposes one shell command for a connected server. A person reads it, runs it or not, and you see the output with the next request. Ends the work on this request.',
  input: z.object({ connectionId, command: z.string().min(1).max(8000), explanation: z.string().max(2000) }),
  summary: ({ command }) => command,
  propose({ command, explanation }, use) {
    // The connection comes from the use, not from the input's `connectionId`; inRoom throws a
    // ToolFailure when the use has none.
    const { connectionId, connectionName } = inRoom(use)
    return { terminalAction: { connectionId, connectionName, command, explanation } }
  },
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
  setting: 'TALVEK_BROWSER_URL',
  summary: ({ siteTitle }) => siteTitle,
  propose(form, { task }) {
    // people see only the site's name before it is opened: what follows it could carry away the room's secrets
    const { href, pathname, search, hash } = new URL(form.siteUrl)
    // A bare host parses to the path '/' and passes. A path like '/form?a=1' differs from '/', so
    // the whole href must be among the addresses that people wrote. Both sides went through URL,
    // so a host typed in capitals still matches.
    if (pathname + search + hash !== '/' && !addressesIn(task).has(href)) {
      throw new ToolFailure(
        'Only the first page of a site can be proposed, or an address that a person wrote. Ask for the address.',
      )
    }
    // The form goes on whole, with `missingFields` and each field's `sensitive` mark; no field is
    // dropped or masked at this point.
    return { browserAction: { kind: 'utility_submission', ...form } }
  },
})
