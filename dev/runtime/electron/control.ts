// What a person does outside the page (the close button, the tray, a dialog, a notice) is done by tests over the
// channel to the process that started the shell. Without `TALVEK_TEST_CONTROL` none of it exists.
type Answer = (...args: never[]) => unknown
export type Control = ReturnType<typeof openControl>

export function openControl() {
  const answers = new Map<string, PromiseWithResolvers<Answer>>()
  const active = process.env.TALVEK_TEST_CONTROL === '1' && process.send !== undefined

  /** A question may come before the shell has made what it is about. */
  function answerTo(ask: string) {
    let answer = answers.get(ask)
    if (!answer) answers.set(ask, (answer = Promise.withResolvers()))
    return answer
  }

  if (active) {
    process.on('message', async ({ id, ask, args }: { id: number; ask: string; args: unknown[] }) => {
      const reply = (result: { value?: unknown; error?: string }) =>
        process.connected && process.send!({ id, ...result })
      try {
        const answer = (await answerTo(ask).promise) as (...args: unknown[]) => unknown
        reply({ value: await answer(...args) })
      } catch (error) {
        reply({ error: String(error) })
      }
    })
    process.on('disconnect', () => process.exit(1)) // whoever tests is gone
  }

  return {
    /** Whether tests stand in for the person. */
    active,
    on(ask: string, answer: Answer) {
      answerTo(ask).resolve(answer)
      answers.delete(ask) // a new window answers for itself
      answerTo(ask).resolve(answer)
    },
  }
}
