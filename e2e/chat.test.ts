// An open chat on a real page, with made-up people: what moves and what stays, and every step by keyboard.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { startPlayground } from '../dev/playground/index.ts'
import type { Message, MessengerState } from '../src/messaging/index.ts'

/**
 * One playground serves the whole file, but every test gets a fresh page, so nothing one test
 * changes in the store reaches the next.
 */
let playground: Awaited<ReturnType<typeof startPlayground>>
let page: Page
beforeAll(async () => void (playground = await startPlayground()))
afterAll(() => playground.close())
beforeEach(async () => {
  page = await playground.open({ chats: 40, messages: 300 })
  // Rows count from 0, so 299 is the last of 300. It only has to be in the document, not in view.
  await page.locator('article').nth(299).waitFor({ state: 'attached' })
})
afterEach(() => page.close())

/**
 * A function, since `page` is another one in each test.
 */
const field = () => page.getByRole('textbox', { name: 'Сообщение' })
/**
 * The id of the message that has the focus, or null when something else has it.
 */
const focused = () => page.evaluate(() => document.activeElement!.getAttribute('data-message'))
/**
 * The distance of a message from the top of the window, in whole pixels, so fractions from the
 * layout don't count as movement. The same number before and after means that the message stood
 * still.
 */
const place = (id: string) =>
  page.locator(`[data-message="${id}"]`).evaluate((row) => Math.round(row.getBoundingClientRect().top))

/** As the feed would bring it. */
const arrive = (plaintext: string) =>
  page.evaluate((text) => {
    // The page keeps its store on `globalThis`. The cast names just the two methods used here.
    const { store } = globalThis as unknown as {
      store: { getState(): MessengerState; setState(change: Partial<MessengerState>): void }
    }
    const { messages } = store.getState()
    const message: Message = {
      id: crypto.randomUUID(),
      conversationId: 'chat0',
      senderId: 'chat0',
      plaintext: text,
      kind: 'text',
      status: 'sent',
      createdAt: new Date().toISOString(),
    }
    // A new array in a new object: whoever compares by identity sees the change, which a push into
    // the old array would hide.
    store.setState({ messages: { ...messages, chat0: [...messages.chat0, message] } })
  }, plaintext)

test('the list follows at its end, and stands still for whoever reads further up', async () => {
  await arrive('Первое')
  await page.getByText('Первое').waitFor()

  // The wheel turns what lies under the pointer, so the pointer goes over the messages first.
  await page.mouse.move(800, 400)
  await page.mouse.wheel(0, -3000)
  const back = page.getByRole('button', { name: 'К последнему сообщению' })
  await back.waitFor()
  const read = 'chat0-250'
  const before = await place(read)
  await arrive('Второе')
  await arrive('Третье')
  // Only the two that came after scrolling up are counted; 'Первое' arrived while the list was at
  // its end.
  await expect.poll(() => back.innerText()).toBe('2')
  // Six lines and an empty seventh make the field taller, which takes room from the list. The
  // message being read must not shift for that either.
  await field().fill('строка\n'.repeat(6)) // the composer grows over the list
  expect(await place(read)).toBe(before)

  // Sending one's own message leads back to the end, and so the button goes away.
  await field().press('Enter')
  await back.waitFor({ state: 'detached' })
  expect(await field().inputValue()).toBe('')
  expect(await page.locator('article').last().innerText()).toContain('строка')
})

test('what comes in moves no message under its open menu', async () => {
  const last = 'chat0-299'
  await page.locator(`[data-message="${last}"] [data-bubble]`).click({ button: 'right' })
  await page.getByRole('dialog').waitFor()
  const before = await place(last)
  // Measured again only once the new message is laid out; before that the place would be the same
  // in any case.
  await arrive('Первое')
  await page.getByText('Первое').waitFor()
  expect(await place(last)).toBe(before)
  await page.keyboard.press('Escape')
  // When the list scrolls down, the row moves up, so its distance from the top gets smaller.
  await expect.poll(() => place(last)).toBeLessThan(before) // and the list follows again
})

test('a draft stays while its chat is open, and the next chat begins at its end with an empty field', async () => {
  const sidebar = page.getByTestId('desktop-conversation-sidebar')
  // Finds how far the sidebar is scrolled without knowing which element scrolls: the greatest
  // `scrollTop` among all that lie in it.
  const offset = () =>
    sidebar.evaluate((side) => Math.max(...Array.from(side.querySelectorAll('*'), (part) => part.scrollTop)))
  await field().fill('почти готово')
  await page.mouse.move(800, 400)
  await page.mouse.wheel(0, -2000)
  // Now the pointer is over the sidebar, so the same wheel moves the list of chats and leaves the
  // messages alone.
  await page.mouse.move(150, 400)
  await page.mouse.wheel(0, 700)
  await expect.poll(offset).toBe(700)
  const read = 'chat0-270'
  const before = await place(read)

  await page.getByRole('button', { name: 'Профиль', exact: true }).click()
  await field().waitFor({ state: 'hidden' })
  await page.getByRole('button', { name: 'Чаты', exact: true }).click()
  // Draft, place in the chat and place in the sidebar are compared at once, so a failure shows all
  // three.
  expect([await field().inputValue(), await place(read), await offset()]).toEqual([
    'почти готово',
    before,
    700,
  ])

  await sidebar.getByRole('listitem').nth(8).click()
  // The rows of the old chat must be gone first, or the field could still be read with the old
  // draft in it.
  await page.locator('[data-message^="chat0-"]').first().waitFor({ state: 'detached' })
  expect([await field().inputValue(), await offset()]).toEqual(['', 700])
  expect(await page.locator('article').last().isVisible()).toBe(true)
})

test('a quote leads far up, and its message can be answered, changed and chosen by keyboard alone', async () => {
  // Makes the first message Anna's own, so that it can be changed, and lets the last one quote it.
  // The last is replaced, not added, so 300 remain and the quote leads across the whole chat.
  const original = await page.evaluate(() => {
    const { store } = globalThis as unknown as { store: { getState(): MessengerState; setState: Function } }
    const { messages } = store.getState()
    const [first, ...others] = messages.chat0
    const mine = { ...first, senderId: 'anna', plaintext: 'Самое первое', replyToId: undefined }
    const last = { ...others.at(-1)!, replyToId: first.id }
    store.setState({ messages: { ...messages, chat0: [mine, ...others.slice(0, -1), last] } })
    return first.id
  })
  const row = page.locator(`[data-message="${original}"]`)
  // Wholly in view: neither edge is cut off by the window.
  const isInView = () =>
    row.evaluate((element) => {
      const { top, bottom } = element.getBoundingClientRect()
      return top > 0 && bottom < innerHeight
    })

  await page.keyboard.press('Shift+Tab') // from the field to its emoji
  await page.keyboard.press('Shift+Tab') // to the newest message
  await page.keyboard.press('Tab') // to what lies in it
  // What lies in the newest message is its quote, and Enter follows it. The scrolling takes a
  // while, hence the poll.
  await page.keyboard.press('Enter')
  await expect.poll(isInView).toBe(true)

  await row.focus()
  // Arrows carry the focus from message to message. The original is the first of the chat, so the
  // way goes down and then back up to it, and Enter opens the menu there.
  await page.keyboard.press('ArrowDown')
  expect(await focused()).not.toBe(original)
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Ответить' }).focus()
  await page.keyboard.press('Enter')
  await page.getByText('Ответ на сообщение').waitFor()
  // Typed without touching the field: choosing to answer must have put the focus into it.
  await page.keyboard.type('да')
  expect(await field().inputValue()).toBe('да')

  await row.focus()
  await page.keyboard.press('Shift+F10')
  // The names only tell the way; what counts is that there are four. The fourth press lands on
  // 'Изменить', so an entry added above it needs its name here.
  for (const _ of ['Ответить', 'Копировать', 'Переслать', 'Изменить']) await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await page.getByText('Редактирование сообщения').waitFor()
  // The sign lands behind the old text, so the cursor must stand at its end: 'Самое первое'
  // becomes 'Самое первое!'.
  await page.keyboard.type('!')
  await page.keyboard.press('Enter')
  expect(await row.innerText()).toContain('Самое первое!')
  expect(await field().inputValue()).toBe('да') // the answer is still there
  // With the correction sent, Escape meets the answer that was waiting beneath it and drops its
  // quote.
  await page.keyboard.press('Escape')
  await page.getByText('Ответ на сообщение').waitFor({ state: 'detached' })
})

test('a window that becomes narrow keeps the place in the chat, and the way back down works', async () => {
  const back = page.getByRole('button', { name: 'К последнему сообщению' })
  const read = 'chat0-155'
  // Puts a message from the middle of the chat at the middle of the window, the mark against which
  // its place is measured below.
  await page.locator(`[data-message="${read}"]`).evaluate((row) => row.scrollIntoView({ block: 'center' }))
  await back.waitFor()
  await page.waitForTimeout(1000) // somebody reads there, also on a busy machine
  // First narrow, then wide again, as the place could be lost either way.
  for (const width of [700, 1240]) {
    await page.setViewportSize({ width, height: 800 })
    // Without this pause the poll could succeed on the old layout, before the new width has had
    // any effect.
    await page.waitForTimeout(300)
    // The window is 800 high, so 400 is its middle. A row at 300 is 100 away and passes; one at
    // 560 is 160 away and doesn't. Lines break anew at another width, so an exact place can't be
    // asked for.
    await expect.poll(async () => Math.abs((await place(read)) - 400)).toBeLessThan(150)
  }
  await back.click()
  await back.waitFor({ state: 'detached' })
  // The button appears again under the pointer, which rests there.
  const first = () =>
    page
      .locator('article')
      .evaluateAll((rows) => rows.findIndex((row) => row.getBoundingClientRect().bottom > 0))
  // The number of the topmost row still seen: the first whose lower edge is below the top of the
  // window.
  const before = await first()
  // Each round turns the wheel once more, until over 20 rows have gone by. From row 290, say, the
  // list must get above 270. A button that kept the wheel to itself would leave the difference
  // near 0.
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, -400)
      return before - (await first())
    })
    .toBeGreaterThan(20)
})

test('the way back ends a choice of messages before it leads out of the chat', async () => {
  // At this width the list and the chat take turns, so the button leads to the list, and a chat is
  // opened from there.
  await page.setViewportSize({ width: 700, height: 800 })
  await page.getByRole('button', { name: 'Назад', exact: true }).click()
  await page.getByRole('listitem').nth(2).click()
  await page.locator('[data-bubble]').last().click({ button: 'right' })
  await page.getByRole('button', { name: 'Выделить' }).press('Enter')
  const choice = page.getByText('Выбрано: 1')
  await choice.waitFor()
  // Choosing is a step of its own in the history: the first way back ends it and leaves the chat
  // open, the second leaves the chat.
  await page.goBack()
  await choice.waitFor({ state: 'detached' })
  expect(await field().isVisible()).toBe(true)
  await page.goBack()
  await field().waitFor({ state: 'hidden' })
})

test('words find the field after a bar or a button has gone away', async () => {
  // Nothing in this test clicks into a field. The words arrive only if the focus goes into the
  // search, and back to the message field when the bar closes.
  await page.getByRole('button', { name: 'Поиск по сообщениям' }).click()
  await page.keyboard.type('sought')
  expect(await page.getByRole('search').getByRole('textbox').inputValue()).toBe('sought')
  await page.keyboard.press('Escape')
  await page.keyboard.type('one ')
  await page.locator('[data-bubble]').last().click({ button: 'right' })
  await page.getByRole('button', { name: 'Выделить' }).press('Enter') // a click this soon counts as a slip
  await page.getByRole('button', { name: 'Отменить выбор' }).click()
  await page.keyboard.type('two ')
  await page.mouse.move(800, 400)
  await page.mouse.wheel(0, -3000)
  // This button vanishes when pressed, and the focus would vanish with it if nobody passed it on.
  await page.getByRole('button', { name: 'К последнему сообщению' }).click()
  await page.keyboard.type('three')
  // The three pieces in one line show that no key was lost and that 'sought' stayed in the search.
  expect(await field().inputValue()).toBe('one two three')
})

test('a link gets its card near the view only, nothing moves for it, and the switch takes it away', async () => {
  await page.evaluate(() => {
    const { store } = globalThis as unknown as { store: { getState(): MessengerState; setState: Function } }
    const { messages } = store.getState()
    // Of the numbers 0 to 299 only 5 and 295 leave 5 when divided by 290: one link far up, one
    // near the end where the chat opens.
    const linked = messages.chat0.map((message, index) =>
      index % 290 === 5 ? { ...message, plaintext: `https://maps.com/${index}` } : message,
    )
    store.setState({ messages: { ...messages, chat0: linked } })
  })
  // The page's own list of the addresses for which a card was asked.
  const asked = () => page.evaluate(() => (globalThis as unknown as { askedLinks: string[] }).askedLinks)
  const card = page.getByRole('link', { name: /Открыть на сайте/ }).last()
  await card.waitFor()
  // Measured when the card appears and again once its title is there. Equal boxes mean that its
  // room was kept from the start, so nothing around it had to move.
  const before = await card.boundingBox()
  await page.getByText('Береговая тропа к маяку').waitFor()
  expect(await card.boundingBox()).toEqual(before)
  // The link in message 5 is far from the view and hasn't been asked for.
  expect(await asked()).toEqual(['https://maps.com/295'])

  await page.getByRole('button', { name: 'Профиль', exact: true }).click()
  await page.getByRole('switch', { name: 'Предпросмотр ссылок' }).click()
  await page.getByRole('button', { name: 'Чаты', exact: true }).click()
  await card.waitFor({ state: 'detached' })
  // With the switch off, even a link brought into view must not be asked for.
  await page.locator('[data-message="chat0-5"]').evaluate((row) => row.scrollIntoView())
  // That something doesn't happen can't be waited for, so a wrong request gets half a second to
  // show itself.
  await page.waitForTimeout(500)
  expect(await asked()).toHaveLength(1)
})

test('marked words let links and quotes be pressed, and a slow double press takes nothing from the menu', async () => {
  const quote = page.getByRole('button', { name: 'Перейти к исходному сообщению' }).last()
  // With words marked in the message, a press on its quote must still lead to the original, which
  // is then highlighted.
  await page.locator('[data-bubble]').last().selectText()
  await quote.click()
  await page.locator('[data-message]:has([class*=marked])').waitFor()

  // Plays the second press of a slow double one: as soon as the menu is in the document, its first
  // entry gets a click. The observer has to be in place before the menu opens, and it stops before
  // clicking, so this happens once.
  await page.evaluate(() => {
    getSelection()!.empty()
    new MutationObserver((_, observer) => {
      const first = document.querySelector('dialog [data-autofocus]')
      if (!first) return
      observer.disconnect()
      // A `detail` of 1 is what a browser gives a single click: the two presses were too far apart
      // for it to call them a double one.
      first.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
    }).observe(document.body, { childList: true, subtree: true })
  })
  await page
    .locator('[data-bubble]')
    .last()
    .click({ position: { x: 20, y: 10 } })
  const menu = page.getByRole('button', { name: 'Ответить' })
  // The early click must have chosen nothing, so the menu is still open. After the pause below,
  // the same entry takes a click again.
  await menu.waitFor()
  await page.waitForTimeout(350)
  await menu.click()
  await page.getByText('Ответ на сообщение').waitFor()
})

test('a press meets the chat that was seen there, and both searches lead to what they found', async () => {
  const sidebar = page.getByTestId('desktop-conversation-sidebar')
  const rows = sidebar.getByRole('listitem')
  const heading = page.getByRole('heading', { level: 2 })
  // A box here, not the function `place` from above. The pointer goes onto the fourth row and
  // stays there.
  const place = (await rows.nth(3).boundingBox())!
  await page.mouse.move(place.x + 100, place.y + 30)
  const seen = await rows.nth(3).getByRole('button').getAttribute('aria-label')
  await page.mouse.down()
  // Between pressing and letting go, the tenth chat moves to the top and those before it slip down
  // by one. The pointer now lies over another chat, yet the one under it when the press began has
  // to open.
  await page.evaluate(() => {
    const { store } = globalThis as unknown as { store: { getState(): MessengerState; setState: Function } }
    const { conversations } = store.getState()
    store.setState({ conversations: [conversations[9], ...conversations.filter((_, at) => at !== 9)] })
  })
  await page.mouse.up()
  await expect.poll(() => heading.innerText()).toBe(seen)

  const search = sidebar.getByRole('textbox')
  // Part of a name in small letters is enough, and Enter opens what was found.
  await search.fill('орлов 8')
  await search.press('Enter')
  await expect.poll(() => heading.innerText()).toBe('Павел Орлов 8')
  // From the field the arrow goes on to the first find, and the focus tells which it is.
  await search.press('ArrowDown')
  expect(await page.evaluate(() => document.activeElement!.ariaLabel)).toBe('Павел Орлов 8')
  await search.fill('ёжик')
  await sidebar.getByText('Ничего не найдено').waitFor()
})

test('films of impossible sizes, without an end or cut in the middle stand calmly between the others', async () => {
  // Collects what nobody in the page caught. The list must still be empty at the end, whatever the
  // films do.
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  await page.evaluate(async () => {
    const { store } = globalThis as unknown as { store: { getState(): MessengerState; setState: Function } }
    // A real film, recorded from a canvas in the page, so the browser has something it can play.
    const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 })
    const recorder = new MediaRecorder(canvas.captureStream(24), { mimeType: 'video/webm' })
    const pieces: Blob[] = []
    recorder.addEventListener('dataavailable', ({ data }) => pieces.push(data))
    recorder.start(100) // so its length isn't told
    for (let frame = 0; frame < 60; frame++) {
      // Each frame draws another square, since a canvas that doesn't change gives the recorder no
      // new pictures.
      canvas.getContext('2d')!.fillRect(frame, frame, 9, 9)
      await new Promise(requestAnimationFrame)
    }
    recorder.stop()
    // The event comes in a later task than `stop()`, so listening now is early enough. The last
    // piece arrives before it, and `pieces` is complete.
    await new Promise((resolve) => recorder.addEventListener('stop', resolve))
    const whole = new Blob(pieces)
    const { messages } = store.getState()
    // Sizes of zero and beyond all measure, a film cut in half, and two that aren't films at all.
    // Where no `file` is named, the whole recording is used, so there only the measures are wrong.
    const films = [
      { width: 0, height: 0, durationMs: 0 },
      { width: 1e308, height: 1, durationMs: 1e308 },
      { width: 1, height: 1e308 },
      { width: 320, height: 180, file: whole.slice(0, whole.size / 2) },
      { width: 320, height: 180, file: new Blob(['none']) },
      { file: new Blob(['none']), videoNote: { version: 1 } },
    ].map(({ file = whole, ...measures }, index) => ({
      ...messages.chat0.at(-1)!,
      id: `film${index}`,
      kind: 'video',
      attachment: {
        id: '',
        kind: 'video',
        mimeType: 'video/webm',
        localUri: URL.createObjectURL(file),
        ...measures,
      },
    }))
    store.setState({ messages: { ...messages, chat0: [...messages.chat0, ...films] } })
  })
  const films = page.getByRole('button', { name: 'Открыть видео' })
  // Five of the six have this button, counted from 0. The sixth is a video message with a button
  // of its own.
  await films.nth(4).waitFor()
  await page.waitForTimeout(1000)
  for (const film of await films.all()) {
    const { width, height } = (await film.boundingBox())!
    // Whatever size a film claims, 0 or 1e308, its box keeps between 132 and 320 wide and 96 and
    // 560 high. Two answers in one array show which side failed.
    expect([width >= 132 && width <= 320, height >= 96 && height <= 560]).toEqual([true, true])
  }
  // Even pressing play on a message without a film must leave the chat usable, so something is
  // written and sent afterwards.
  await page.getByRole('button', { name: 'Воспроизвести видеосообщение' }).click()
  await field().fill('Что это было?')
  await page.keyboard.press('Enter')
  await page.getByRole('feed').getByText('Что это было?').waitFor()
  expect(errors).toEqual([])
})

test('a single emoji plays while it is seen, and again at a press; whoever wants it still gets its picture alone', async () => {
  const films: string[] = []
  // Notes requests for the moving pictures only: an address going on with 'still' is passed over.
  // A match adds two entries, itself and its group, so the list is good for asking whether it is
  // empty, not for counting.
  page.on('request', (request) => void films.push(...(/1f(525|680)-(?!still)/.exec(request.url()) ?? [])))
  // The film of the rocket fails to load, while its still picture may come.
  await page.route(/1f680-(?!still)/, (route) => route.abort())
  const emoji = (sign: string) => page.getByRole('img', { name: sign })
  const address = () => emoji('🔥').locator('img').getAttribute('src')

  // For whoever wants less motion, the still picture is shown and the film isn't even fetched.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await arrive('🔥')
  await expect.poll(address).toContain('1f525-still')
  await page.waitForTimeout(400)
  expect(films).toEqual([])

  // Changed while the page is open, so the emoji must notice without being drawn anew. A film
  // shows by its 'blob:' address.
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await expect.poll(address).toMatch(/^blob:/)
  const first = await address()
  // `force` skips the wait until the element is at rest and uncovered. Another address afterwards
  // means that the film began again.
  await emoji('🔥').click({ force: true })
  await expect.poll(address).toMatch(/^blob:/)
  expect(await address()).not.toBe(first)

  await arrive('🚀') // its film can't be had: the font's own sign takes its place
  await expect.poll(() => emoji('🚀').innerText()).toBe('🚀')
  await page.mouse.move(800, 400)
  await page.mouse.wheel(0, -3000)
  // Out of view, the film gives way to the still picture.
  await expect.poll(address).toContain('1f525-still')
})
