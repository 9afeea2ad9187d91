/*
 * Shows a command proposed for a server, has it checked, and asks before it runs.
 * `command.prepare` leads to the `prepared` stage, which opens the sheet; confirming there calls
 * `command.execute`. The result isn't drawn here.
 */
import { shieldCheckmark, terminal, warning } from 'ionicons/icons'
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { Button } from '../../../ui/index.ts'
import { ConfirmSheet } from '../../../ui/sheets/index.ts'
import { plainly } from '../../kit/plainly.ts'
import card from '../cards/card.module.css'
import type { ServerCommand } from './command.ts'
import { ProposalCard } from './ProposalCard.tsx'
import css from './proposals.module.css'

/** A command that an agent would run, and what the service says of it. */
export function ServerCommandCard({ command, busy }: { command: ServerCommand; busy: boolean }) {
  const { t } = useTranslation()
  const { review, isBusy } = useStore(command.store)
  if (!review) return null
  const { stage, prepared, offer } = review
  // Renamed because `command` is already the prop with the store and the steps. The proposed text
  // is shown until a prepared one takes its place; the sheet shows the prepared one alone.
  const { connectionName, explanation, command: proposed } = offer.draft
  // False before preparation and for every other risk value, so the warning icon, the danger tone
  // and the sharper title appear for exactly this one.
  const isDangerous = prepared?.risk === 'dangerous'

  return (
    <ProposalCard
      icon={terminal}
      kind={t('serverTerminal.title')}
      name={connectionName}
      onClose={command.close}
      disabled={isBusy || busy}
      next={
        <Button
          icon={shieldCheckmark}
          className={card.button}
          busy={isBusy}
          disabled={busy}
          onPress={() => void command.prepare()}
        >
          {t('serverTerminal.reviewCommand')}
        </Button>
      }
    >
      {explanation && <p className={card.note}>{explanation}</p>}
      <Command text={prepared?.command ?? proposed} />
      <ConfirmSheet
        visible={stage === 'prepared'}
        title={t(isDangerous ? 'serverTerminal.dangerousTitle' : 'serverTerminal.confirmTitle')}
        message={[prepared?.connection.name, prepared?.connection.workingDirectory, prepared?.reason]
          .filter(Boolean)
          .join(' · ')}
        confirmLabel={t('serverTerminal.execute')}
        tone={isDangerous ? 'danger' : 'primary'}
        icon={isDangerous ? warning : terminal}
        onClose={command.back}
        onConfirm={() => void command.execute()}
      >
        {prepared && <Command text={prepared.command} />}
      </ConfirmSheet>
    </ProposalCard>
  )
}

/**
 * The text is passed through `plainly` here, so card and sheet can't differ in it. The `$` is
 * decoration and hidden from screen readers; it isn't part of the command.
 */
const Command = ({ text }: { text: string }) => (
  <pre className={css.command}>
    <i aria-hidden="true">$ </i>
    {plainly(text)}
  </pre>
)
