import { execFileSync, spawn } from 'node:child_process'
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { text } from 'node:stream/consumers'

const OWNER = 'anna/shop'

/** A host with one repository, kept by git itself, and the few ways of GitHub that we go. */
export async function startGitHost(files: Record<string, string>) {
  const home = await mkdtemp(join(tmpdir(), 'talvek-git-'))
  const work = join(home, 'work')
  const git = (...args: string[]) =>
    execFileSync('git', ['-c', 'user.name=Анна', '-c', 'user.email=anna@example.org', ...args], {
      cwd: work,
      encoding: 'utf8',
      stdio: ['ignore', 'pipe', 'ignore'],
    }).trim()
  const write = async (changed: Record<string, string>) => {
    for (const [path, content] of Object.entries(changed)) {
      await mkdir(dirname(join(work, path)), { recursive: true })
      await writeFile(join(work, path), content)
    }
    git('add', '-A')
    git('commit', '-qm', 'x')
    git('push', '-q', 'origin', 'master')
  }
  await mkdir(work)
  git('init', '-q', '--bare', join(home, `${OWNER}.git`))
  git('-C', join(home, `${OWNER}.git`), 'config', 'http.receivepack', 'true')
  git('init', '-q', '-b', 'master')
  git('remote', 'add', 'origin', join(home, `${OWNER}.git`))
  await write(files)

  /** `key`: the one that opens it now; keys that end are renewed by the word "again". */
  const state = { losesAnswers: false, key: 'key of anna', endsIn: undefined as number | undefined }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const { pathname, searchParams } = new URL(request.url!, 'http://host')
    const json = (body: object, status = 200) => {
      response.writeHead(status, { 'Content-Type': 'application/json' })
      response.end(JSON.stringify(body))
    }
    if (pathname === '/login/oauth/access_token') {
      const given = new URLSearchParams(await text(request))
      const isRight = given.get('code') === 'code of anna' || given.get('refresh_token') === 'again'
      if (given.get('client_secret') !== 'secret' || !isRight) return json({ error: 'bad_verification_code' })
      return json({ access_token: state.key, refresh_token: 'again', expires_in: state.endsIn })
    }
    if (pathname.startsWith('/api/v3/')) {
      if (request.headers.authorization !== `Bearer ${state.key}`) return json({}, 401)
      if (pathname === '/api/v3/user') return json({ id: 7, login: 'anna', name: 'Анна' })
      const isOwn = pathname === `/api/v3/repos/${OWNER}`
      return json(isOwn ? { full_name: OWNER, permissions: { push: true } } : {}, isOwn ? 200 : 404)
    }
    const basic = Buffer.from(`x-access-token:${state.key}`).toString('base64')
    if (request.headers.authorization !== `Basic ${basic}`) {
      response.writeHead(401, { 'WWW-Authenticate': 'Basic' })
      return response.end()
    }
    const server = spawn('git', ['http-backend'], {
      env: {
        ...process.env,
        GIT_PROJECT_ROOT: home,
        GIT_HTTP_EXPORT_ALL: '1',
        PATH_INFO: pathname,
        QUERY_STRING: searchParams.toString(),
        REQUEST_METHOD: request.method,
        CONTENT_TYPE: request.headers['content-type'] ?? '',
        REMOTE_USER: 'anna',
      },
    })
    request.pipe(server.stdin)
    const said: Buffer[] = []
    server.stdout.on('data', (part: Buffer) => said.push(part))
    server.on('close', () => {
      if (state.losesAnswers && pathname.endsWith('receive-pack') && request.method === 'POST') {
        return response.destroy()
      }
      const all = Buffer.concat(said)
      const end = all.indexOf('\r\n\r\n')
      const headers = all
        .subarray(0, end)
        .toString()
        .split('\r\n')
        .map((line) => line.split(': ') as [string, string])
      const status = headers.find(([name]) => name === 'Status')
      response.writeHead(status ? Number.parseInt(status[1]) : 200, Object.fromEntries(headers))
      response.end(all.subarray(end + 4))
    })
  }

  const server = createServer((request, response) => void answer(request, response))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    /** What somebody else changes meanwhile. */
    write,
    state,
    /** What git itself says of the branch as it is now. */
    see(...args: string[]) {
      git('fetch', '-q')
      git('reset', '-q', '--hard', 'origin/master')
      return git(...args)
    },
    async close() {
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
      await rm(home, { recursive: true })
    },
  }
}
