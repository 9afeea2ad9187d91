import { forEverybody, Refusal } from '../_platform/function.ts'

// Numbers are confirmed by a text message, and no gateway for these is connected.
const answers: Record<string, object> = {
  config: { enabled: false, recipient: null },
  contacts: { matches: [], discoverable: false },
}

/** Refusals are codes here: the page has a sentence for each in every language. */
export default forEverybody(async ({ body }) => {
  const action = String(body['action'])
  if (Object.hasOwn(answers, action)) return answers[action]
  throw new Refusal(400, action === 'password' ? 'password_login_failed' : 'unavailable')
})
