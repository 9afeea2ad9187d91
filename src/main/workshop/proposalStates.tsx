// What agents propose to do elsewhere, as people get to see it.
import type { ReactNode } from 'react'
import { createStore } from 'zustand/vanilla'
import { BrowserFormCard } from '../../ai/chat/proposals/BrowserFormCard.tsx'
import type { FormAction } from '../../ai/chat/proposals/form.ts'
import { RepositoryChangeCard } from '../../ai/chat/proposals/RepositoryChangeCard.tsx'
import { ServerCommandCard } from '../../ai/chat/proposals/ServerCommandCard.tsx'
import { SocialPublicationCard } from '../../ai/chat/proposals/SocialPublicationCard.tsx'

/**
 * The three labels pair by position with the three entries of `values` in `proposalStates`, so a
 * fourth label would get an undefined value until a fourth entry is added there.
 */
const russian = {
  why: 'Посмотрю, сколько места осталось на диске и что его занимает.',
  summary: 'Цена со скидкой не уходит ниже нуля',
  post: 'Осенняя коллекция уже здесь. Предзаказ открыт до воскресенья.',
  site: 'Личный кабинет · Водоканал',
  fields: ['Лицевой счёт', 'Холодная вода, м³', 'Горячая вода, м³'],
}
/**
 * `typeof russian` makes the compiler demand the same keys in both languages. The number of
 * `fields` goes unchecked, since their type is just `string[]`, so keep both lists equally long
 * and in the same order.
 */
const english: typeof russian = {
  why: 'I’ll look at how much space is left on the disk, and what takes it.',
  summary: 'A discount never takes the price below zero',
  post: 'The autumn collection is here. Pre-orders are open until Sunday.',
  site: 'Your account · City Water',
  fields: ['Account number', 'Cold water, m³', 'Hot water, m³'],
}

const offered = { taskId: '', proposedAt: '' }
const place = { projectId: '', roomId: '', connectionId: '' }
const diff = `--- a/src/price.ts
+++ b/src/price.ts
@@ -12,5 +12,5 @@ export function priceOf(item: Item, discount: number) {
   const full = item.price * item.count
-  return full - discount
+  return Math.max(0, full - discount)
 }`

const nothing = () => {}
const never = async () => {}
/**
 * Stands in for what the cards can do, so that pressing a button in the workshop changes nothing.
 * `show` is the odd one: it returns a function, while the others return nothing or a promise that
 * resolves at once.
 */
const acting = { show: () => nothing, prepare: never, execute: never, back: nothing, close: nothing }

/** A picture of a filled-in form, as the agents' browser takes it. */
const screenshot = (fields: string[]) =>
  btoa(
    String.fromCharCode(
      ...new TextEncoder().encode(
        `<svg xmlns="http://www.w3.org/2000/svg" width="1280" height="720" font-family="sans-serif" font-size="26"><rect width="1280" height="720" fill="#fff"/><rect width="1280" height="80" fill="#2b7bb9"/>${fields
          .map(
            (field, at) =>
              `<text x="320" y="${170 + at * 130}" fill="#555">${field}</text><rect x="320" y="${185 + at * 130}" width="640" height="60" fill="#f4f6f8" stroke="#ccd"/>`,
          )
          .join('')}</svg>`,
      ),
    ),
  )

/**
 * Builds each card together with the name it goes under. The small builders below each make a
 * fresh store per call, so no two cards share state, and what tells the cards apart is the draft,
 * the stage and the busy flag put into that store. Calling this again makes new stores too. Only
 * `'ru'` picks the Russian texts, and any other language gets the English ones; the names of the
 * states stay English in both.
 */
export function proposalStates(language: string): [name: string, card: ReactNode][] {
  const say = language === 'ru' ? russian : english
  const command = (isBusy: boolean) => {
    const draft = {
      connectionId: '',
      connectionName: 'SSH · Витрина',
      command: 'df -h / && du -sh /var/www/* | sort -h | tail -5',
      explanation: say.why,
    }
    // Without `as const` the stage would widen to `string` and no longer pass for one particular
    // stage.
    const review = { offer: { ...offered, draft }, stage: 'proposal' as const }
    // Being busy is part of the stored state here, while the card's own `busy` stays false.
    const store = createStore(() => ({ review, isBusy }))
    return <ServerCommandCard command={{ ...acting, store }} busy={false} />
  }
  const change = () => {
    // Index 0 is falsy and gives `src/shop/price.ts`; the other ten become `part1.ts` to
    // `part10.ts`, enough to show a long list of files.
    const files = Array.from({ length: 11 }, (_, at) => ({
      path: `src/shop/${at ? `part${at}` : 'price'}.ts`,
    }))
    const draft = {
      ...place,
      connectionName: 'anna/shop',
      baseSha: '4f1c09be7721aa',
      files,
      unifiedDiff: diff,
      summary: say.summary,
    }
    const review = { offer: { ...offered, draft }, stage: 'proposal' as const }
    const store = createStore(() => ({ review, isBusy: false }))
    return <RepositoryChangeCard change={{ ...acting, store }} busy={false} />
  }

  const publication = (kind: string) => {
    const content = { text: say.post, destination: '@shop', mediaKind: 'image' }
    // A `'post'` carries its text and destination; any other kind carries the id and address of a
    // publication that already exists.
    const draft = {
      ...place,
      kind,
      connectionName: 'Shop · Page',
      ...(kind === 'post'
        ? content
        : { providerPostId: '1789', providerPostUrl: 'https://example.org/p/1789' }),
    }
    const review = { offer: { ...offered, draft }, stage: 'proposal' as const }
    const store = createStore(() => ({ review, isBusy: false }))
    return <SocialPublicationCard publication={{ ...acting, store }} busy={false} />
  }

  const values = ['40817810', '214', '96']
  // Only the first field, the account number, is sensitive, as `!at` is true for index 0 alone.
  // The labels serve as keys too, so they must differ within a language.
  const fields = say.fields.map((label, at) => ({ key: label, label, value: values[at], sensitive: !at }))
  const site = { siteUrl: 'https://www.lk.example.org/form', siteTitle: say.site }
  // A copy in which the account number is masked: `40817810` becomes `••••7810`. `fields` itself
  // keeps the full value, which the proposal shows before the form is filled in.
  const seen = { ...site, fields: [{ ...fields[0], value: '••••7810' }, ...fields.slice(1)] }
  const human = { ...seen, stage: 'human_required', confirmationToken: '', liveViewUrl: '' } as const
  const browser = (action: FormAction) => {
    const store = createStore(() => ({ action, isBusy: false, isConfirming: false, proposedBy: null }))
    // Spread after `acting`, so this `close` replaces the one from there, and returns a promise
    // where that one returned nothing.
    const steps = { resume: never, submit: never, openSite: never, close: never, confirm: nothing }
    return <BrowserFormCard form={{ ...acting, ...steps, store }} busy={false} />
  }

  // The picture of the filled-in form is base64 of UTF-8 bytes, because `btoa` throws on
  // characters above U+00FF, which the Cyrillic labels have. Boxes stand 130 apart: the third ends
  // at 185 + 260 + 60 = 505 of 720, and a fifth would end at 765, outside the picture.
  return [
    ['A command', command(false)],
    ['A command, being reviewed', command(true)],
    ['A change of a repository', change()],
    [
      'A form',
      browser({
        stage: 'proposal',
        draft: { ...site, fields, kind: 'utility_submission', provider: '', missingFields: [] },
      }),
    ],
    [
      'A form, filled in',
      browser({
        ...seen,
        stage: 'ready',
        confirmationToken: '',
        screenshot: screenshot(say.fields),
        mimeType: 'image/svg+xml',
      }),
    ],
    ['A form that asks for a person', browser(human)],
    ['A form to be sent by hand', browser({ ...human, humanMode: 'submission', opened: true })],
    ['A publication', publication('post')],
    ['A publication to be deleted', publication('delete_content')],
    ['A form that was sent', browser({ ...site, stage: 'submitted' })],
  ]
}
