/*
 * Shows one row for each type of service that the plan's steps need or the project already has,
 * with a badge for how it stands. Names and purposes come from translations first, then the
 * catalog, then the connection itself. A row leads to the project's connections only if the
 * service isn't connected, the user may manage and there is a project.
 */
import type { TextKey } from '../../../i18n/index.ts'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { CONNECTION_CATALOG, type RoomWorkflow } from '../../data/index.ts'
import { ActionRow, connectionIcon, localizedConnectionName, RowsCard } from '../../kit/index.ts'
import type { Automation } from './automation.ts'
import { wordsIn } from './words.ts'

/** Every room has these. */
const OWN = ['ruvo-internal', 'ruvo-room']

type Props = { roomId: string; automation: Automation; canManage: boolean } & Pick<RoomWorkflow, 'steps'>

/** The services that the plan needs, and those that the room's project has besides. */
export function ServiceRows({ roomId, automation: { project, connections }, steps, canManage }: Props) {
  const { t, language } = useTranslation()
  const router = useRouter()
  const words = wordsIn(language)
  const needed = new Set(steps.flatMap(({ connectionTypes }) => connectionTypes))
  // A connection that is merely 'available' doesn't earn a row by itself; its type appears only if
  // a step needs it.
  const had = connections.filter(({ status }) => status !== 'available').map(({ type }) => type)
  // Needing b and ruvo-room while having b and a gives a, b: repeats and the room's own types drop
  // out, and the rest is sorted.
  const types = [...new Set([...needed, ...had])].filter((type) => !OWN.includes(type)).toSorted()
  if (!types.length) return null

  return (
    <RowsCard>
      {types.map((type) => {
        const ofType = connections.filter((connection) => connection.type === type)
        // With several connections of one type, a connected one wins over an earlier one that
        // isn't. It is undefined for a needed type that the project has no connection for.
        const connection = ofType.find(({ status }) => status === 'connected') ?? ofType[0]
        const entry = CONNECTION_CATALOG.find((known) => known.type === type)
        const isConnected = connection?.status === 'connected'
        const isNeeded = needed.has(type)
        return (
          <ActionRow
            key={type}
            icon={connectionIcon(type)}
            title={localizedConnectionName(t, type, entry?.name ?? connection?.name ?? type)}
            subtitle={t(`aiPlatform.connections.catalog.${type}.purpose` as TextKey, {
              defaultValue: entry?.purpose ?? connection?.purpose ?? '',
            })}
            badge={isConnected ? words.connected : isNeeded ? words.recommended : words.notRequired}
            tone={isConnected ? 'success' : isNeeded ? 'warning' : 'primary'}
            onPress={
              !isConnected && canManage && project
                ? () => router.push('/projects/[projectId]/connections', { projectId: project.id, roomId })
                : undefined
            }
          />
        )
      })}
    </RowsCard>
  )
}
