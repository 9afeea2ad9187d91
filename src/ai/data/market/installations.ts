/*
 * Puts agents to work in a room or a project, takes them away again and tells who works where.
 * With a service its tables decide, and the `installations` of the local document are kept beside
 * them; without one, the document is the sole record. A change at a place goes to the service
 * first, then into the document, and last drops the cached overviews, so a refusal leaves the
 * document as it was. The tables know agents by template and the document knows them by listing,
 * so ids are translated on the way.
 */
import { answer } from '../../../service/requests.ts'
import type { Agents } from '../agents/index.ts'
import { CORE_AGENT_CATALOG_VERSION, makesVideos } from '../catalogue/index.ts'
import {
  installationKey,
  installationListingId,
  refreshInstalledListingIds,
} from '../foundation/installations.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type {
  AgentListing,
  AgentTemplate,
  InstallationTarget,
  LocalAiWorkspace,
  RoomAgentListing,
} from '../records/index.ts'
import {
  AGENT_TEMPLATE_COLUMNS,
  agentTemplateFromRow,
  listingForTemplate,
  localListings,
  rowOf,
  textOf,
  userListingFromTemplate,
} from '../rows/index.ts'
import { type createListings, WITHOUT_ROW } from './listings.ts'

type Place = Pick<InstallationTarget, 'targetType' | 'targetId'>
type Needs = AiDataFoundation &
  Agents &
  ReturnType<typeof createListings> & {
    setRoomVideoGeneratorId: (roomId: string, id: string) => Promise<void>
  }

const unique = (texts: readonly string[]) => [...new Set(texts)]

/** Agents at work: in rooms and in projects. */
export function createInstallations(needs: Needs) {
  const { backend, asker, overviews, timestamp, listListings, getListing, getAgentTemplate } = needs

  // These two may only be called where `backend` has been checked, as their callers do.
  const inRooms = () => backend!.from('ai_room_agent_installations')
  const inProjects = () => backend!.from('ai_agents')

  // Template ids at one place, each once. An archived agent of a project doesn't count as working
  // there.
  async function templatesAt({ targetType, targetId }: Place): Promise<string[]> {
    const rows = await answer<{ template_id: string }[]>(
      targetType === 'project'
        ? inProjects().select('template_id').eq('project_id', targetId).neq('status', 'archived')
        : inRooms().select('template_id').eq('conversation_id', targetId),
    )
    return unique(rows.map((row) => row.template_id))
  }

  /** A project's agents work in all of its rooms. */
  const changed = ({ targetType, targetId }: Place) =>
    targetType === 'room' ? overviews.forget(targetId) : overviews.forgetAll()

  /** Also of an agent that is shown to nobody any more, but still works somewhere. */
  const templateOf = async (listingId: string) =>
    (await getListing(listingId))?.agentTemplateId ??
    (listingId.startsWith(WITHOUT_ROW) ? listingId.slice(WITHOUT_ROW.length) : undefined)

  /** The bounds that its owner has set go along: the service holds the agent to them. */
  async function install(template: AgentTemplate, target: InstallationTarget, userId: string) {
    const permissions = await needs.getAgentPermissions(template.id)
    // The instance has to exist before the row below, which carries its id and the same
    // permissions.
    const instance_id = (await needs.upsertUserAgentInstance(template, userId, permissions)) ?? null
    const installed = {
      template_id: template.id,
      instance_id,
      installed_by: userId,
      autonomy_level: target.autonomy,
      permission_ceiling: permissions,
    }
    if (target.targetType === 'room') {
      const row = {
        ...installed,
        conversation_id: target.targetId,
        capability_grants: template.capabilities,
        updated_at: timestamp(),
      }
      // Installing again in the same room updates the row of that room and template instead of
      // adding a second.
      await answer(inRooms().upsert(row, { onConflict: 'conversation_id,template_id' }))
      // The room's generator is touched only if the agent makes videos and the target names one;
      // otherwise the earlier choice stays.
      if (makesVideos(template.capabilities) && target.videoGeneratorId) {
        await needs.setRoomVideoGeneratorId(target.targetId, target.videoGeneratorId)
      }
      return
    }
    // A project's row holds its own copy of the template's name, restrictions and so on, as they
    // are at this moment.
    const row = {
      ...installed,
      project_id: target.targetId,
      name: template.name,
      model_strategy: template.modelStrategy,
      purpose: template.purpose || template.role,
      response_style: template.responseStyle ?? '',
      restrictions: template.restrictions,
      capabilities: template.capabilities,
      model_profile: template.modelProfile ?? 'balanced',
      source_preset_version: template.templateKind === 'core' ? CORE_AGENT_CATALOG_VERSION : null,
      status: 'active',
    }
    // A repeat overwrites the row of the same project and template, `status` included, so an
    // archived agent becomes active again.
    await answer(inProjects().upsert(row, { onConflict: 'project_id,template_id' }))
  }

  /** Also of agents that are in nobody's market. */
  async function listingsOf(templates: string[]): Promise<AgentListing[]> {
    const me = asker()
    const candidates = localListings(await me.read())
    // Only templates that this computer has no listing for are fetched, and with none of those the
    // request is left out.
    const unknown = templates.filter((id) => !listingForTemplate(id, candidates))
    const rows = unknown.length
      ? await answer<unknown[]>(
          backend!.from('ai_agent_templates').select(AGENT_TEMPLATE_COLUMNS).in('id', unknown),
        )
      : []
    for (const row of rows) {
      const template = agentTemplateFromRow(row)
      const isOwn = textOf(rowOf(row)?.['owner_id']) === me.id
      if (template) candidates.push(userListingFromTemplate(template, isOwn ? 'self' : 'workspace'))
    }
    // Goes through `listingForTemplate` once more so that each template yields at most one
    // listing, even if several candidates share it. The result follows the order of the
    // candidates, not that of `templates`.
    const ids = templates.map((id) => listingForTemplate(id, candidates)?.id)
    return candidates.filter(({ id }) => ids.includes(id))
  }

  /** Without a service: as this computer has it. */
  function installedHere(workspace: LocalAiWorkspace, { targetType, targetId }: Place): AgentListing[] {
    // Compares the place inside the entry, not the key, because a key may be the bare listing id.
    // Ids without a local listing drop out below.
    const ids = Object.entries(workspace.installations)
      .filter(([, entry]) => entry.targetType === targetType && entry.targetId === targetId)
      .map(([key, entry]) => installationListingId(key, entry))
    return localListings(workspace).filter(({ id }) => ids.includes(id))
  }

  return {
    async installListing(listingId: string, target: InstallationTarget | undefined): Promise<void> {
      if (!target) throw new Error('Installation target is required')
      // Taken before the first wait, so the whole installation belongs to the person who began it.
      const me = asker()
      const listing = await getListing(listingId)
      const template = listing && (await getAgentTemplate(listing.agentTemplateId))
      // "installed" must not be shown for what isn't there
      if (!template) throw new Error('listing_not_found')
      // `requireId` throws if the account has changed during the lookups. A rejection here also
      // keeps the document from claiming an agent that the service didn't accept.
      if (backend) await install(template, target, me.requireId())
      await me.change((workspace) => {
        const { installations } = workspace
        // An entry under the bare listing id moves to a key with its place. With `l1` stored for
        // room `r1`, installing in room `r2` leaves `room:r1:l1` and `room:r2:l1`.
        const old = installations[listingId]
        if (old) {
          delete installations[listingId]
          installations[installationKey(listingId, old)] = { ...old, listingId }
        }
        // Written after the old entry has moved: if both mean the same place, the new target wins.
        installations[installationKey(listingId, target)] = { ...target, listingId }
        refreshInstalledListingIds(workspace)
      })
      // Comes last so that an overview requested while the writes were under way is forgotten as
      // well.
      changed(target)
    },

    /** Without a place: from this computer's own list alone. */
    async uninstallListing(listingId: string, target?: Place): Promise<void> {
      const me = asker()
      if (backend && target) {
        const template = await templateOf(listingId)
        // "removed" must not be shown for what still works there
        if (!template) throw new Error('listing_not_found')
        const gone =
          target.targetType === 'project'
            ? inProjects().delete().eq('project_id', target.targetId)
            : inRooms().delete().eq('conversation_id', target.targetId)
        // The delete returns the rows it removed. With none returned, the place is read again: if
        // the template is still there the removal failed, otherwise the local entry is cleared as
        // after a success.
        const rows = await answer<unknown[]>(gone.eq('template_id', template).select('template_id'))
        // a repeat finds nothing any more, and nor does who may not remove it
        if (!rows.length && (await templatesAt(target)).includes(template))
          throw new Error('listing_not_removed')
      }
      await me.change((workspace) => {
        // `Object.entries` has made its own array, so deleting from the map inside the loop skips
        // nothing.
        for (const [key, entry] of Object.entries(workspace.installations)) {
          const isThere =
            !target || (entry.targetType === target.targetType && entry.targetId === target.targetId)
          // Matches by listing id, which finds entries under a bare id and under a key with a
          // place alike.
          if (isThere && installationListingId(key, entry) === listingId) delete workspace.installations[key]
        }
        // Rebuilt from what is left, so a listing removed from one room stays in the list while
        // another place still has it.
        refreshInstalledListingIds(workspace)
      })
      if (target) changed(target)
    },

    async listInstalledListingIds(): Promise<string[]> {
      const { installations, installedListingIds } = await asker().read()
      if (!backend) {
        const ids = unique(
          Object.entries(installations).map(([key, entry]) => installationListingId(key, entry)),
        )
        // The plain list counts only while `installations` has no entries. Removing the last entry
        // through `uninstallListing` empties both, so nothing comes back from here.
        return ids.length ? ids : unique(installedListingIds)
      }
      const [projects, rooms, listings] = await Promise.all([
        answer<{ template_id: string }[]>(inProjects().select('template_id').neq('status', 'archived')),
        answer<{ template_id: string }[]>(inRooms().select('template_id')),
        listListings(),
      ])
      // An agent in three rooms appears once, and a template without a listing among `listings` is
      // left out.
      return unique(
        [...projects, ...rooms].flatMap((row) => listingForTemplate(row.template_id, listings)?.id ?? []),
      )
    },

    async listListingInstallations(
      listingId: string,
    ): Promise<Omit<InstallationTarget, 'videoGeneratorId'>[]> {
      const workspace = await asker().read()
      if (!backend) {
        // One listing may come back several times here, once for each place it works in.
        return Object.entries(workspace.installations)
          .filter(([key, entry]) => installationListingId(key, entry) === listingId)
          .map(([, { targetType, targetId, autonomy }]) => ({ targetType, targetId, autonomy }))
      }
      const listing = await getListing(listingId)
      // The tables are asked by template id, which only the listing can give.
      if (!listing) return []
      type Autonomous = { autonomy_level: InstallationTarget['autonomy'] }
      const { agentTemplateId: template } = listing
      const [projects, rooms] = await Promise.all([
        answer<(Autonomous & { project_id: string })[]>(
          inProjects()
            .select('project_id,autonomy_level')
            .eq('template_id', template)
            .neq('status', 'archived'),
        ),
        answer<(Autonomous & { conversation_id: string })[]>(
          inRooms().select('conversation_id,autonomy_level').eq('template_id', template),
        ),
      ])
      return [
        ...projects.map((row) => ({
          targetType: 'project' as const,
          targetId: row.project_id,
          autonomy: row.autonomy_level,
        })),
        ...rooms.map((row) => ({
          targetType: 'room' as const,
          targetId: row.conversation_id,
          autonomy: row.autonomy_level,
        })),
      ]
    },

    // With a service the local `installations` play no part in the answer; without one they are
    // all there is.
    listInstalledListingsForTarget: async (
      targetType: InstallationTarget['targetType'],
      targetId: string,
    ): Promise<AgentListing[]> =>
      backend
        ? listingsOf(await templatesAt({ targetType, targetId }))
        : installedHere(await asker().read(), { targetType, targetId }),

    /** All that work in a room: its own, and those of its project. */
    async listAgentsInRoom(roomId: string): Promise<RoomAgentListing[]> {
      if (!backend) {
        const workspace = await asker().read()
        const own = installedHere(workspace, { targetType: 'room', targetId: roomId })
        // A room that the document doesn't know, or one without a project, has just its own
        // agents.
        const projectId = workspace.rooms[roomId]?.projectId
        const others = projectId
          ? installedHere(workspace, { targetType: 'project', targetId: projectId })
          : []
        // An agent installed in both the room and its project is shown once, as the room's own,
        // because the filter drops the project's copy by template.
        return [
          ...own.map((listing) => ({ ...listing, isOfProject: false })),
          ...others
            .filter(({ agentTemplateId }) => !listingForTemplate(agentTemplateId, own))
            .map((listing) => ({ ...listing, isOfProject: true })),
        ]
      }
      const rows = await answer<{ template_id: string; is_of_project: boolean }[]>(
        backend.rpc('ai_room_agents', { target_conversation_id: roomId }),
      )
      // Kept by template id, since the listings that come back no longer tell where an agent was
      // installed.
      const ofProject = new Set(rows.flatMap((row) => (row.is_of_project ? row.template_id : [])))
      const listings = await listingsOf(rows.map((row) => row.template_id))
      // False counts as 0 and true as 1, so the room's own agents come first; the sort is stable
      // and keeps the order within both groups.
      return listings
        .map((listing) => ({ ...listing, isOfProject: ofProject.has(listing.agentTemplateId) }))
        .toSorted((one, other) => Number(one.isOfProject) - Number(other.isOfProject))
    },
  }
}
