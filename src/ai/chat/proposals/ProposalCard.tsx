import { type ReactNode, useId } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import type { IconDrawing } from '../../../ui/index.ts'
import { CardHead } from '../cards/CardHead.tsx'
import card from '../cards/card.module.css'
import css from './proposals.module.css'

type Props = {
  icon: IconDrawing
  tone?: 'good' | 'warning' | 'bad' | undefined
  kind: string
  /** Of the service that it is for; or, in `sentence`, how it stands. */
  name?: string
  sentence?: string
  onClose: () => void
  disabled: boolean
  /** What somebody can do about it. */
  next: ReactNode
  children: ReactNode
}

/** The frame of all that agents would do elsewhere. */
export function ProposalCard({ icon, tone, kind, name, sentence, onClose, disabled, next, children }: Props) {
  const { t } = useTranslation()
  const id = useId()
  return (
    <section aria-labelledby={id} className={card.card}>
      <CardHead icon={icon} tone={tone} onClose={onClose} closeLabel={t('common.close')} disabled={disabled}>
        <p className={css.eyebrow}>{kind}</p>
        <h3 id={id} className={name && css.name}>
          {name ?? sentence}
        </h3>
      </CardHead>
      {children}
      <div className={card.steps}>
        <div className={card.row}>{next}</div>
      </div>
    </section>
  )
}
