import type { Locator, Page } from 'playwright-core'
import type { BrowserAction } from '../_brain/rules/wire.ts'

type Field = BrowserAction['fields'][number]

const SETTLING_MS = 10_000

/** What shows that a site wants to see a person. */
const CHECKS =
  'iframe[src*="captcha" i], iframe[src*="challenges.cloudflare.com"], [class*="captcha" i], [id*="captcha" i], img[src*="captcha" i]'

const DONE =
  /спасибо|успешно|принят|отправлен|передан|дякуємо|успішно|прийнят|надіслан|thank you|success|received|accepted|submitted/iu
const FAILED = /ошибк|неверн|не принят|не удалось|помилк|невірн|error|invalid|incorrect|failed/iu

export type Filled = { button: Locator; sensitive: Locator[] }

/** Nothing where a person has to go on: the site asks for one, or it isn't plain what belongs where. */
export async function fill(page: Page, fields: Field[]): Promise<Filled | undefined> {
  const inputs: Locator[] = []
  for (const field of fields) {
    const input = await find(page, field)
    if (!input || !(await enter(input, field.value))) return undefined
    inputs.push(input)
  }
  if (!inputs.length || (await page.locator(CHECKS).locator('visible=true').count())) return undefined
  const form = inputs[0].locator('xpath=ancestor::form[1]')
  const button = form.locator('button:not([type]), [type=submit], [type=image]').locator('visible=true')
  if ((await button.count()) !== 1) return undefined
  return { button, sensitive: inputs.filter((_, at) => fields[at].sensitive) }
}

/** Only one that can't be meant otherwise. */
async function find(page: Page, { key, label }: Field): Promise<Locator | undefined> {
  const named = `[name=${JSON.stringify(key)}], [id=${JSON.stringify(key)}]`
  const ways = [
    page.getByLabel(label, { exact: true }),
    page.locator(named),
    page.getByLabel(label),
    page.getByPlaceholder(label),
  ]
  for (const way of ways) {
    const seen = way.locator('visible=true')
    if ((await seen.count()) === 1) return seen
  }
  return undefined
}

const enter = async (input: Locator, value: string) => {
  const isChoice = await input.evaluate((element) => element.localName === 'select')
  return (
    isChoice
      ? input.selectOption({ label: value }, { timeout: 2_000 })
      : input.fill(value, { timeout: 2_000 })
  ).then(
    () => true,
    () => false,
  )
}

/** Presses the button. "uncertain" unless the site says in words that it has taken everything. */
export async function submit(page: Page, { button }: Filled): Promise<'submitted' | 'uncertain'> {
  const before = await page.locator('body').innerText()
  page.on('dialog', (dialog) => void dialog.accept()) // "are you sure?": a person was asked already
  try {
    await button.click({ timeout: SETTLING_MS })
    await page.waitForLoadState('networkidle', { timeout: SETTLING_MS }).catch(() => {})
    const after = await page.locator('body').innerText()
    const said = after
      .split('\n')
      .filter((line) => !before.includes(line))
      .join('\n')
    return DONE.test(said) && !FAILED.test(said) ? 'submitted' : 'uncertain'
  } catch {
    return 'uncertain'
  }
}
