/** Tells whether a result still belongs to the room on the screen, and whether a task has come further. */
export class AiRoomViewScope {
  private roomId = ''
  private actorId = ''
  private token = Symbol('view')
  private revisions = new Map<string, number>()

  select(roomId: string, actorId: string): symbol {
    if (roomId === this.roomId && actorId === this.actorId) return this.token
    this.roomId = roomId
    this.actorId = actorId
    this.token = Symbol('view')
    this.revisions = new Map()
    return this.token
  }

  owns = (token: symbol) => token === this.token
  revision = (taskId: string) => this.revisions.get(taskId) ?? 0

  acceptRevision(token: symbol, taskId: string, revision: number): 'stale' | 'same' | 'new' {
    const before = this.revision(taskId)
    if (!this.owns(token) || !taskId || !Number.isSafeInteger(revision) || revision < Math.max(1, before))
      return 'stale'
    this.revisions.set(taskId, revision)
    return revision === before ? 'same' : 'new'
  }
}
