import { useTranslation } from '../../../i18n/index.ts'
import { SurfaceCard } from '../../kit/index.ts'
import type { Run } from './runs.ts'
import css from './Terminal.module.css'

export function RunCard({ run: { command, state, output, exitCode, isShortened } }: { run: Run }) {
  const { t } = useTranslation()
  return (
    <SurfaceCard>
      <code className={css.command}>$ {command}</code>
      {state !== 'running' && <pre className={css.output}>{output || t('serverTerminal.noOutput')}</pre>}
      <p className={css.end} data-state={state} role="status">
        {t(`serverTerminal.${state}`)}
        {typeof exitCode === 'number' && ` · ${t('serverTerminal.exitCode')} ${exitCode}`}
        {isShortened && ` · ${t('serverTerminal.outputTruncated')}`}
      </p>
    </SurfaceCard>
  )
}
