import type { Page } from 'playwright-core'

/** Makes a group as people do, in English; it is open then. The others are known by their logins. */
export async function makeGroup(page: Page, title: string, logins: readonly string[]) {
  await page.getByRole('button', { name: 'Create' }).click()
  await page.getByRole('button', { name: 'Create group' }).click()
  await page.getByPlaceholder('Например, Наша команда').fill(title)
  for (const login of logins) {
    await page.getByPlaceholder('Введите идентификатор').fill(login)
    await page.getByRole('checkbox', { name: `@${login}` }).click()
  }
  await page.getByRole('button', { name: 'Готово' }).click()
  await page.locator('header').getByRole('button', { name: title.trim() }).waitFor()
}
