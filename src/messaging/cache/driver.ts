import type { CacheRequest, CacheWrite, SqlValue, UnsentRow } from '../../lib/bridge.ts'
import type { ReadStatement, WriteStatement } from '../../lib/local-cache-sql.ts'

export type CacheChannel = (request: CacheRequest) => Promise<unknown>
export type Row = Record<string, SqlValue>

export type CacheDriver = Awaited<ReturnType<typeof openDriver>>

/** One opened session of the shell's cache worker; with `unsent` on a fresh cache that holds nothing else. */
export async function openDriver(request: CacheChannel, actor: string, unsent?: UnsentRow[]) {
  const token = (await request({ op: 'open', actor, unsent })) as string
  return {
    all: (statement: ReadStatement, ...params: SqlValue[]) =>
      request({ op: 'all', token, statement, params }) as Promise<Row[]>,
    /** All of them, or none. */
    batch: (writes: CacheWrite[]) => request({ op: 'batch', token, writes }),
    fileUri: (id: string) => request({ op: 'file', token, id }) as Promise<string | null>,
    files: (ids: string[]) => request({ op: 'files', token, ids }) as Promise<Row[]>,
    putFile: (id: string, bytes: Uint8Array) =>
      request({ op: 'putFile', token, id, bytes: alone(bytes) }) as Promise<string>,
    beginFile: (id: string) => request({ op: 'beginFile', token, id }),
    appendFile: (id: string, offset: number, bytes: Uint8Array) =>
      request({ op: 'appendFile', token, id, offset, bytes: alone(bytes) }),
    finishFile: (id: string, size: number) =>
      request({ op: 'finishFile', token, id, size }) as Promise<string>,
    abortFile: (id: string) => request({ op: 'abortFile', token, id }),
    removeFile: (id: string) => request({ op: 'removeFile', token, id }),
    freeSpace: () => request({ op: 'freeSpace', token }) as Promise<number>,
    close: (remove: boolean) => request({ op: 'close', token, remove }),
  }
}

/** A view travels with the whole memory behind it, which may be a file of a hundred megabytes. */
const alone = (bytes: Uint8Array) => (bytes.buffer.byteLength > bytes.length + 4096 ? bytes.slice() : bytes)

export const write = (statement: WriteStatement, ...params: SqlValue[]): CacheWrite => ({ statement, params })
