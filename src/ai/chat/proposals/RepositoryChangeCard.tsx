/*
 * Shows a proposed repository change and has it approved in two steps. The button on the card
 * calls `change.prepare`; once the stage is `prepared`, a sheet opens over the card, and its
 * confirmation calls `change.execute`. Paths and diff go through `plainly` before they are shown,
 * and the card shortens both while the sheet has them in full.
 */
import { logoGithub, shieldCheckmark } from 'ionicons/icons'
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { Button } from '../../../ui/index.ts'
import { ConfirmSheet } from '../../../ui/sheets/index.ts'
import { plainly } from '../../kit/plainly.ts'
import card from '../cards/card.module.css'
import { type RepositoryChange, SHA_SHOWN } from './change.ts'
import { ProposalCard } from './ProposalCard.tsx'
import css from './proposals.module.css'

/**
 * Paths listed on the card before the rest becomes a number: 11 files give 8 lines and `+3`.
 */
const PATHS = 8
/**
 * Counted in characters of the cleaned diff. A longer one is cut here with an ellipsis, and the
 * sheet then adds the whole text, so nobody has to confirm from the cut version alone.
 */
const DIFF = 8000

/** What an agent would change in a connected repository, line by line. */
export function RepositoryChangeCard({ change, busy }: { change: RepositoryChange; busy: boolean }) {
  const { t } = useTranslation()
  const { review, isBusy } = useStore(change.store)
  if (!review) return null
  const { stage, prepared, offer } = review
  // Once there is a prepared change it replaces the draft as a whole, so what the sheet asks about
  // is what was prepared and not what was first proposed.
  const { connectionName, baseSha, files, unifiedDiff, summary } = prepared ?? offer.draft
  const name = connectionName || 'GitHub Repository'
  const paths = files.map(({ path }) => plainly(path))
  // Drops a line made up of `=` when a `--- ` file header follows; the lookahead leaves the header
  // in place. Trimming the end avoids empty rows after the last line.
  const diff = plainly(unifiedDiff.replaceAll(/^=+\n(?=--- )/gm, '').trimEnd())

  return (
    <ProposalCard
      icon={logoGithub}
      kind={t(stage === 'proposal' ? 'aiPlatform.developer.title' : 'aiPlatform.developer.prepared')}
      name={name}
      onClose={change.close}
      disabled={isBusy || busy}
      next={
        <Button
          icon={shieldCheckmark}
          className={card.button}
          busy={isBusy}
          disabled={busy}
          onPress={() => void change.prepare()}
        >
          {t('aiPlatform.developer.prepare')}
        </Button>
      }
    >
      <p className={card.body}>{summary}</p>
      <p className={card.note}>{t('aiPlatform.developer.hint')}</p>
      <div className={css.facts}>
        <p>
          {t('aiPlatform.developer.branch')} · {t('aiPlatform.developer.base')}: {baseSha.slice(0, SHA_SHOWN)}
        </p>
        <p>
          {t('aiPlatform.developer.files')}: {paths.length}
        </p>
        <ul>
          {paths.slice(0, PATHS).map((path) => (
            <li key={path}>{path}</li>
          ))}
          {paths.length > PATHS && <li>+{paths.length - PATHS}</li>}
        </ul>
      </div>
      {diff && <Diff text={diff.length > DIFF ? `${diff.slice(0, DIFF)}…` : diff} />}
      <ConfirmSheet
        visible={stage === 'prepared'}
        title={t('aiPlatform.developer.confirm')}
        message={`${t('aiPlatform.developer.branch')} · ${name}`}
        confirmLabel={t('aiPlatform.developer.confirm')}
        tone="primary"
        icon={logoGithub}
        onClose={change.back}
        onConfirm={() => void change.execute()}
      >
        <pre className={css.code}>{paths.join('\n')}</pre>
        {/* the card shows only its beginning */}
        {diff.length > DIFF && <Diff text={diff} />}
      </ConfirmSheet>
    </ProposalCard>
  )
}

const signs: Partial<Record<string, string>> = { '+': css.added, '-': css.removed, '@': css.place }
/**
 * File headers are tested first, or `--- a/x` would be coloured as a removed line and `+++ b/x` as
 * an added one. An empty line has no first character and gets no class.
 */
const lookOf = (line: string) => (/^(---|\+\+\+) /.test(line) ? css.place : signs[line[0]])

const Diff = ({ text }: { text: string }) => (
  <pre className={css.diff}>
    {text.split('\n').map((line, at) => (
      <span key={at} className={lookOf(line)}>
        {line}
        {'\n'}
      </span>
    ))}
  </pre>
)
