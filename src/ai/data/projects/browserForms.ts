import type { BrowserAction, BrowserReply } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { AiDataFoundation } from '../foundation/index.ts'

/** Forms on web sites that agents fill in. Each step is known by the number that the one before it gave. */
export function createBrowserForms({ askFunction }: AiDataFoundation) {
  async function ask(action: string, conversationId: string, body: object): Promise<BrowserReply> {
    const reply = await askFunction('browser-action', { action, conversationId, ...body })
    if (!Object.keys(reply).length) throw new Error('Браузерный агент вернул пустой ответ')
    return reply as BrowserReply
  }
  const next = (action: string) => (conversationId: string, confirmationToken: string) =>
    ask(action, conversationId, { confirmationToken })

  return {
    prepareBrowserAction: (conversationId: string, draft: BrowserAction, messageId: string) =>
      ask('prepare', conversationId, { draft, messageId }),
    submitBrowserAction: next('submit'),
    resumeBrowserAction: next('resume'),
    cancelBrowserAction: next('cancel'),
  }
}
