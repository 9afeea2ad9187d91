/** A shell that shows nothing but this page: what the runtime itself costs. */
export const emptyShell = (html: string) => `
  import { once } from 'node:events'
  import { mkdirSync } from 'node:fs'
  import { createServer } from 'node:http'
  import { app, BrowserWindow } from 'electron'
  mkdirSync(app.getPath('appData') + '/empty', { recursive: true })
  app.setPath('userData', app.getPath('appData') + '/empty')
  app.setPath('sessionData', app.getPath('userData'))
  const page = createServer((_, response) => {
    response.setHeader('content-type', 'text/html')
    response.end(${JSON.stringify(`<!doctype html>${html}`)})
  })
  await once(page.listen(0, '127.0.0.1'), 'listening')
  await app.whenReady()
  await new BrowserWindow({ width: 1240, height: 820 }).loadURL('http://127.0.0.1:' + page.address().port)
`
