/*
 * Shows a request for approval with its risk, facts and reason, and reports the decision to its
 * parent. It keeps no state: the parent sends the decision on and sets `busy` meanwhile. Further
 * choices come in as children and stand beside the link to the details.
 */
import { checkmark, chevronForward, shieldHalf } from 'ionicons/icons'
import { type ReactNode, useId } from 'react'
import { useTranslation } from '../../../../i18n/index.ts'
import { Button, Icon } from '../../../../ui/index.ts'
import { CardHead } from '../CardHead.tsx'
import card from '../card.module.css'
import css from './ApprovalMessageCard.module.css'

/** A plan or an action that goes no further without a person's word. */
type ApprovalRequest = {
  id: string
  roomId: string
  agentId: string
  taskId: string
  title: string
  description: string
  /**
   * The label serves as the React key, so it may occur only once within a request.
   */
  details: { label: string; value: string }[]
  riskLevel: 'low' | 'medium' | 'high'
  status: 'pending'
  requestedAt: string
}

type Props = {
  approval: ApprovalRequest
  /**
   * Locks yes, no and the close button, which prevents a second decision while one is under way.
   * The details stay open to a press.
   */
  busy: boolean
  approveLabel?: string
  /**
   * Locks the yes alone; a person can still refuse.
   */
  approveDisabled?: boolean
  onResolve: (decision: 'approved' | 'rejected') => void
  onDetails: () => void
  /** Inside another card. */
  embedded?: boolean
  onClose?: (() => void) | undefined
  closeLabel?: string
  /** Other ways on than yes and no. */
  children?: ReactNode
}

export function ApprovalMessageCard({
  approval,
  busy,
  approveLabel,
  approveDisabled = false,
  onResolve,
  onDetails,
  embedded = false,
  onClose,
  closeLabel,
  children,
}: Props) {
  const { t } = useTranslation()
  // Ties the section to its heading. Several of these cards can be on the screen, and a fixed id
  // would clash.
  const id = useId()
  // The description is shown as the reason only when it differs from the title, so the same
  // sentence doesn't appear twice. Without details the list of facts is left out.
  const { title, description, details, riskLevel } = approval

  return (
    <section aria-labelledby={id} className={embedded ? card.part : card.card}>
      <CardHead icon={shieldHalf} tone="warning" onClose={onClose} closeLabel={closeLabel} disabled={busy}>
        <p className={css.eyebrow}>
          {t('aiPlatform.chat.approvalRequired')}
          <i>{t(`aiPlatform.chat.risk.${riskLevel}`)}</i>
        </p>
        <h3 id={id}>{title}</h3>
      </CardHead>
      {!!details.length && (
        <dl className={css.facts}>
          {details.map(({ label, value }) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
      {description !== title && (
        <dl className={css.why}>
          <dt>{t('aiPlatform.chat.reason')}</dt>
          <dd>{description}</dd>
        </dl>
      )}
      <div className={card.steps}>
        <div className={css.decide}>
          <Button
            icon={checkmark}
            className={card.button}
            disabled={busy || approveDisabled}
            onPress={() => onResolve('approved')}
          >
            {approveLabel ?? t('aiPlatform.chat.approve')}
          </Button>
          <Button look="muted" className={card.stop} disabled={busy} onPress={() => onResolve('rejected')}>
            {t('aiPlatform.chat.reject')}
          </Button>
        </div>
        <div className={css.more}>
          {children}
          <Button look="plain" className={card.link} onPress={onDetails}>
            {t('aiPlatform.chat.details')}
            <Icon icon={chevronForward} size={16} />
          </Button>
        </div>
      </div>
    </section>
  )
}
