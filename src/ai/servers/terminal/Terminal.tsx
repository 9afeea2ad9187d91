import { shieldHalf, terminal, warning } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useMessenger } from '../../../messaging/index.ts'
import { ConfirmSheet } from '../../../ui/sheets/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { PreparedServerCommand, ServerConnection } from '../../data/index.ts'
import { plainly, useAlerts } from '../../kit/index.ts'
import { CommandLine } from './CommandLine.tsx'
import { RunCard } from './RunCard.tsx'
import { endOf, type Run, sharedText, withRun } from './runs.ts'
import css from './Terminal.module.css'

type Props = {
  server: ServerConnection
  /** What is proposed to begin with. */
  command: string
  /** The AI room that sees what is done here; empty for none. */
  conversationId: string
  /** Commands begin where the last one ended. */
  onMoved: (server: ServerConnection) => void
}

const shields = { dangerous: warning, elevated: shieldHalf, ordinary: terminal }

/** Commands run one after another, each after a second look. */
export function Terminal({ server, command, conversationId, onMoved }: Props) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { sendAgentText } = useMessenger()
  const { showAlert, tellFailure } = useAlerts()
  const [runs, setRuns] = useState<Readonly<Record<string, readonly Run[]>>>({})
  const [typed, setTyped] = useState(command)
  const [prepared, setPrepared] = useState<PreparedServerCommand>()
  const [isAsked, setIsAsked] = useState(false)
  const [isBusy, setIsBusy] = useState(false)
  const own = runs[server.id] ?? []

  async function during(work: () => Promise<void>, otherwise: string) {
    setIsBusy(true)
    await work().catch((error: unknown) => tellFailure(t('serverTerminal.errorTitle'), error, otherwise))
    setIsBusy(false)
  }

  const review = () =>
    during(async () => {
      // these are one's own servers: no room has a say in it
      setPrepared(await platform.prepareServerCommand(server.id, typed.trim()))
      setIsAsked(true)
    }, t('serverTerminal.prepareFailed'))

  const execute = ({ confirmationToken, command, connection }: PreparedServerCommand) =>
    during(async () => {
      setIsAsked(false)
      setTyped('')
      const run: Run = { id: confirmationToken, command, state: 'running', output: '' }
      const show = (shown: Run) =>
        setRuns((all) => ({ ...all, [connection.id]: withRun(all[connection.id], shown) }))
      show(run)
      try {
        const result = await platform.executeServerCommand(confirmationToken)
        const ended = endOf(run, result)
        show(ended)
        onMoved(result.connection)
        await share(connection.name, ended)
      } catch (error) {
        show({ ...run, state: 'failed' })
        throw error
      }
    }, t('serverTerminal.executeFailed'))

  async function share(name: string, run: Run) {
    if (!conversationId) return
    const agent = {
      id: 'ssh-operator',
      name: 'SSH Agent',
      role: t('serverTerminal.headerHint'),
      emoji: '🖥️',
      model: { kind: 'tool', provider: 'ruvo', id: 'ssh' },
    } as const
    await sendAgentText(conversationId, sharedText(t, name, run), agent).catch(() =>
      showAlert(t('serverTerminal.errorTitle'), t('serverTerminal.shareFailed'), undefined, {
        tone: 'warning',
      }),
    )
  }

  return (
    <section className={css.terminal}>
      {own.map((run) => (
        <RunCard key={run.id} run={run} />
      ))}
      <CommandLine
        value={typed}
        folder={server.workingDirectory}
        busy={isBusy}
        onChangeText={setTyped}
        onSubmit={() => void review()}
      />
      {prepared && (
        <ConfirmSheet
          visible={isAsked}
          title={t(`serverTerminal.${prepared.risk === 'dangerous' ? 'dangerousTitle' : 'confirmTitle'}`)}
          message={`${prepared.connection.name}\n\n$ ${plainly(prepared.command)}\n\n${prepared.reason}`}
          confirmLabel={t('serverTerminal.execute')}
          tone={prepared.risk === 'dangerous' ? 'danger' : 'primary'}
          icon={shields[prepared.risk]}
          onClose={() => setIsAsked(false)}
          onConfirm={() => void execute(prepared)}
        />
      )}
    </section>
  )
}
