/*
 * Fills in a form on a web site, shows it, and sends it in a later call. `prepare` visits the
 * site, takes a picture and keeps the form under a confirmation token; the page then calls
 * `submit`, `resume` or `cancel` with that token. No browser stays open in between, so `submit`
 * visits the site again and fills in the kept draft, not anything from the new request. Where
 * `fill` gives up, there is no picture, and the form is left to a person.
 */
import { Buffer } from 'node:buffer'
import { z } from 'zod'
import type { BrowserAction, BrowserReply } from '../_brain/rules/wire.ts'
import { type Call, type Caller, forCallers, Refusal, tellingRefusals, text } from '../_platform/function.ts'
import { createErrands } from '../_services/errands.ts'
import { countTrial, requireInRoom } from '../_services/rights.ts'
import { fill, submit } from './form.ts'
import { visit } from './site.ts'

type Action = (call: Call & { caller: Caller }) => Promise<object>

/** What somebody has looked through, and on which site; `byHand`: it wanted to see a person. */
type Form = { room: string; draft: BrowserAction; origin: string; byHand: boolean }

/**
 * The draft comes from the page, so its shape is checked before a browser is opened. Plain http
 * passes here and is turned away in `prepare`, unless the setting allows it.
 */
const draftForm = z.object({
  kind: z.literal('utility_submission'),
  provider: z.string(),
  siteUrl: z.url({ protocol: /^https?$/ }),
  siteTitle: z.string(),
  fields: z
    .array(
      z.object({ key: z.string(), label: z.string(), value: z.string().max(4000), sensitive: z.boolean() }),
    )
    .max(40),
  missingFields: z.array(z.string()),
})

/**
 * Only for the answer: "40817810" is shown as "••••7810", while the kept draft holds the full
 * value, which `finish` needs to fill in the form.
 */
const shown = (fields: BrowserAction['fields']) =>
  fields.map((field) => (field.sensitive ? { ...field, value: `••••${field.value.slice(-4)}` } : field))

const requireForm = ({ platform, caller }: Call & { caller: Caller }, room: string) =>
  requireInRoom(platform, caller.id, { room, tool: 'browser.submit' })

const sessions = tellingRefusals(async () => {
  throw new Refusal(400, 'Постоянные сеансы браузера пока недоступны.')
})

const actions: Record<string, Action> = {
  /** Fills in the form and shows it; nothing is sent. */
  async prepare(call) {
    const { body, caller, platform } = call
    const room = text(body, 'conversationId')
    await requireForm(call, room)
    const { data: draft } = draftForm.safeParse(body['draft'])
    // If parsing failed, `draft` is undefined and the whole chain with it; the next line refuses
    // both cases alike.
    const isSecure = draft?.siteUrl.startsWith('https:') || !!platform.setting('TALVEK_LOCAL_ADDRESSES')
    if (!draft || !isSecure) throw new Refusal(400, 'Форма описана неполно.')
    // the message that proposes it
    const proposal = body['messageId'] ? `${room} ${text(body, 'messageId')}` : undefined
    await countTrial(platform, caller.id)
    // The work must end inside the callback, as the page is closed after it. Sensitive inputs are
    // painted over in the picture, just as their values are masked in the answer.
    const seen = await visit(platform, draft.siteUrl, async (page) => {
      const filled = await fill(page, draft.fields)
      const picture =
        filled &&
        (await page.screenshot({ type: 'jpeg', quality: 60, mask: filled.sensitive, maskColor: '#c8ccd2' }))
      return { siteUrl: page.url(), siteTitle: (await page.title()) || draft.siteTitle, picture }
    })
    const { picture, ...site } = seen
    const form: Form = { room, draft, origin: new URL(site.siteUrl).origin, byHand: !picture }
    const answer = {
      ...site,
      fields: shown(draft.fields),
      confirmationToken: await createErrands(platform).keep(caller.id, 'form', form, proposal),
    }
    return (
      picture
        ? {
            stage: 'ready',
            ...answer,
            screenshot: Buffer.from(picture).toString('base64'),
            mimeType: 'image/jpeg',
          }
        : { stage: 'human_required', ...answer, humanMode: 'submission', liveViewUrl: draft.siteUrl }
    ) satisfies BrowserReply
  },

  submit: (call) => finish(call, false),

  /** Somebody has been on the site themselves. What they did there is theirs alone to know. */
  resume: (call) => finish(call, true),

  async cancel({ body, caller, platform }) {
    await createErrands(platform).drop(text(body, 'confirmationToken'), caller.id, 'form')
    return { ok: true }
  },

  session_create: sessions,
  session_open: sessions,
  session_close: sessions,
}

/**
 * The second half of both ways on. All but the token comes out of the kept form, so a request
 * can't swap the room, the site or a value after somebody has looked.
 */
const finish = (call: Call & { caller: Caller }, byHand: boolean) =>
  createErrands(call.platform).run(
    text(call.body, 'confirmationToken'),
    call.caller.id,
    'form',
    async ({ room, draft, origin, ...form }: Form): Promise<BrowserReply> => {
      // A form left to a person can't be submitted by the browser, and one that was ready can't be
      // reported as done by hand.
      if (form.byHand !== byHand) throw new Refusal(400, 'Запрос неполный.')
      const { siteUrl, siteTitle } = draft
      // Nothing was observed here, so nothing better than "uncertain" can be said; the site isn't
      // visited.
      if (byHand) return { stage: 'uncertain', siteUrl, siteTitle }
      // Asked again, since the right may have ended after `prepare`.
      await requireForm(call, room)
      // the browser has forgotten the first visit: the form is filled in anew, exactly as it was looked through
      const stage = await visit(call.platform, siteUrl, async (page) => {
        // The origin is compared first: on another site `fill` doesn't run, and no value is typed
        // there.
        const filled = new URL(page.url()).origin === origin && (await fill(page, draft.fields))
        if (!filled) throw new Refusal(409, 'Сайт теперь выглядит иначе. Проверьте форму ещё раз.')
        return submit(page, filled)
      })
      return { stage, siteUrl, siteTitle }
    },
  )

/** Forms on web sites, filled in by an agent's browser and sent once somebody has looked them through. */
export default forCallers(async (call) => {
  const name = text(call.body, 'action')
  if (!Object.hasOwn(actions, name)) throw new Refusal(400, 'Запрос неполный.')
  return actions[name](call)
})
