/*
 * Reads and changes projects either in the database or, without one, in the person's workspace.
 * Rows from the database carry only the basic columns, so their relations are added in a second
 * step, while workspace projects already hold them. Creation remembers its last unconfirmed
 * attempt, which lets a repeated call finish it instead of making a second project. Deletion also
 * tidies the workspace when there is a backend, since rooms and installations there may still
 * point to the project.
 */
import { isNoId } from '../../../service/errors.ts'
import { answer } from '../../../service/requests.ts'
import { refreshInstalledListingIds } from '../foundation/installations.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { AiProject } from '../records/index.ts'
import { projectFromRow, withProjectRelations } from '../rows/index.ts'

const COLUMNS = 'id,name,description,is_personal'
const LONGEST_NAME = 80

/**
 * Spaces at the ends are cut before measuring: 80 characters with a space on each side pass, 81
 * without any do not. The trimmed name is what gets stored.
 */
function checkedName(name: string): string {
  const trimmed = name.trim()
  if (!trimmed) throw new Error('Project name is required')
  if (trimmed.length > LONGEST_NAME) throw new Error('Project name is too long')
  return trimmed
}

export function createProjects({ backend, asker, overviews, timestamp }: AiDataFoundation) {
  /** Its answer may have got lost: asked for again, the same one is meant. */
  let unsure: { id: string; name: string } | undefined

  // Turns the row of a create or rename into a full project. A row that cannot be read throws, so
  // neither of them reports success without a project.
  async function stored(row: unknown): Promise<AiProject> {
    const project = projectFromRow(row)
    if (!project || !backend) throw new Error('Invalid project response')
    return (await withProjectRelations(backend, [project]))[0]
  }

  /** Without what belongs to it: enough for a name. */
  async function getProjectSummary(projectId: string): Promise<AiProject | undefined> {
    if (!backend) return (await asker().read()).projects.find(({ id }) => id === projectId)
    const [row] = await answer<unknown[]>(
      backend.from('ai_projects').select(COLUMNS).eq('id', projectId),
    ).catch((error: unknown) => {
      // An id the database cannot accept is treated like one it does not know: the caller gets
      // undefined, not an error.
      if (isNoId(error)) return []
      throw error
    })
    return projectFromRow(row)
  }

  return {
    getProjectSummary,

    async listProjects(): Promise<AiProject[]> {
      if (!backend) return (await asker().read()).projects
      const rows = await answer<unknown[]>(backend.from('ai_projects').select(COLUMNS).order('created_at'))
      return withProjectRelations(
        backend,
        rows.flatMap((row) => projectFromRow(row) ?? []),
      )
    },

    /** Where this person may install agents. */
    async listManageableProjectIds(): Promise<string[]> {
      const me = asker()
      if (!backend) return (await me.read()).projects.map(({ id }) => id)
      // Nobody signed in means no memberships, so the query is spared.
      if (!me.id) return []
      const rows = await answer<{ project_id: string }[]>(
        backend
          .from('ai_project_members')
          .select('project_id,role')
          .eq('profile_id', me.id)
          .in('role', ['owner', 'admin']),
      )
      return rows.map((row) => row.project_id)
    },

    async getProject(projectId: string): Promise<AiProject | undefined> {
      const project = await getProjectSummary(projectId)
      // Only a stored project needs its relations fetched; one from the workspace is returned as
      // it is.
      return project && backend ? (await withProjectRelations(backend, [project]))[0] : project
    },

    async createProject(wanted: string): Promise<AiProject> {
      const name = checkedName(wanted)
      if (backend) {
        // The same name asked for again before success reuses the id. A first 'Shop' gets id X and
        // its answer is lost; the second 'Shop' sends X again. There is room for one attempt, so
        // another name in between replaces it.
        const { id } = (unsure = unsure?.name === name ? unsure : { id: crypto.randomUUID(), name })
        // `ignoreDuplicates` leaves a row that already got through untouched. It may then return
        // nothing, which is why the project is read separately afterwards.
        await answer(backend.from('ai_projects').upsert({ id, name }, { ignoreDuplicates: true }))
        const [row] = await answer<unknown[]>(backend.from('ai_projects').select(COLUMNS).eq('id', id))
        // Reached only after both calls succeeded. From here on the same name means a new project
        // with an id of its own.
        unsure = undefined
        return stored(row)
      }
      const project: AiProject = {
        id: `project-${Date.now()}`,
        name,
        description: '',
        roomIds: [],
        agentIds: [],
        connectionIds: [],
        browserSessionIds: [],
      }
      await asker().change(({ projects }) => void projects.push(project))
      return project
    },

    async renameProject(projectId: string, wanted: string): Promise<AiProject> {
      const name = checkedName(wanted)
      if (backend) {
        const changes = { name, updated_at: timestamp() }
        const [row] = await answer<unknown[]>(
          backend.from('ai_projects').update(changes).eq('id', projectId).select(COLUMNS),
        )
        return stored(row)
      }
      // Filled in by the callback, and still undefined after the change if no project had that id,
      // which is how a wrong id is noticed.
      let renamed: AiProject | undefined
      await asker().change((workspace) => {
        workspace.projects = workspace.projects.map((project) =>
          project.id === projectId ? (renamed = { ...project, name }) : project,
        )
      })
      if (!renamed) throw new Error('Project not found')
      return renamed
    },

    async deleteProject(projectId: string): Promise<void> {
      const me = asker()
      if (backend) {
        // `select` makes the deletion report its rows. An empty result alone does not tell whether
        // the project was gone or was kept, so it is looked up again, and only one that still
        // exists throws.
        const deleted = await answer<{ id: string }[]>(
          backend.from('ai_projects').delete().eq('id', projectId).select('id'),
        )
        // an answer may have got lost: then it is gone already
        if (!deleted.length && (await getProjectSummary(projectId)))
          throw new Error('Project was not deleted. Only its owner can delete it.')
      }
      // Runs with or without a backend, and in one change, so the workspace is not saved with the
      // project gone but its traces left.
      await me.change((workspace) => {
        workspace.projects = workspace.projects.filter(({ id }) => id !== projectId)
        // Rooms outlive their project: they lose the link and the connection types, nothing else.
        for (const room of Object.values(workspace.rooms)) {
          if (room.projectId !== projectId) continue
          delete room.projectId
          room.connectionTypes = []
        }
        // `Object.entries` has made its own list beforehand, so deleting from the map inside the
        // loop skips nothing.
        for (const [key, { targetType, targetId }] of Object.entries(workspace.installations)) {
          if (targetType === 'project' && targetId === projectId) delete workspace.installations[key]
        }
        // Comes after the loop, when the project's installations are already gone.
        refreshInstalledListingIds(workspace)
      })
      overviews.forgetAll()
    },
  }
}
