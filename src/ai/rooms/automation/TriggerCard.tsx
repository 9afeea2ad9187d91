/*
 * Shows what starts a plan and a switch for whether it may, and sends changes up as a copy of the
 * form with one property replaced. For a schedule it hands the same props on to ScheduleFields;
 * for an event it only names the service the event comes from.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { AppSwitch } from '../../../ui/index.ts'
import { CONNECTION_CATALOG, type ProjectConnection } from '../../data/index.ts'
import { AppChip, localizedConnectionName, SurfaceCard } from '../../kit/index.ts'
import { ScheduleFields } from './ScheduleFields.tsx'
import type { TriggerForm } from './trigger.ts'
import css from './TriggerCard.module.css'
import { wordsIn } from './words.ts'

/**
 * Shared with ScheduleFields, which gets these props by a spread. onChange expects the complete
 * form, so a caller must spread the old one to keep the rest.
 */
export type TriggerProps = {
  form: TriggerForm
  isUntouched: boolean
  canManage: boolean
  onChange: (form: TriggerForm) => void
}

type Props = TriggerProps & { event: string | undefined; connections: readonly ProjectConnection[] }

/** What begins the plan, and whether anything does. */
export function TriggerCard({ event, connections, ...props }: Props) {
  const { t, language } = useTranslation()
  const words = wordsIn(language)
  const { form, canManage, onChange } = props
  // In 'manual' mode neither chip is active and the switch is locked, as nothing would start the
  // plan; choosing an event or a schedule unlocks it for a manager.
  const { mode, enabled } = form

  /** An event is called after its service, as in "stripe.payment". */
  const source = event?.split(/[.:/]/)[0].trim().toLowerCase() ?? ''
  // Both sides are in lower case, so "Stripe.payment" gives the source "stripe" and also finds a
  // type written "Stripe".
  const isSource = ({ type }: { type: string }) => type.toLowerCase() === source
  const entry = CONNECTION_CATALOG.find(isSource)
  // The catalog's name comes first, then that of the project's own connection, then the general
  // word for an event.
  const sourceName = entry?.name ?? connections.find(isSource)?.name ?? words.event

  return (
    <SurfaceCard>
      <div className={css.chips}>
        <AppChip
          label={words.eventTrigger}
          active={mode === 'event'}
          onPress={canManage && event ? () => onChange({ ...form, mode: 'event' }) : undefined}
        />
        <AppChip
          label={words.schedule}
          active={mode === 'schedule'}
          onPress={canManage ? () => onChange({ ...form, mode: 'schedule' }) : undefined}
        />
      </div>
      <div className={css.switch}>
        <div>
          <b>{enabled ? words.enabled : words.disabled}</b>
          <p>{enabled ? words.enabledHint : words.disabledHint}</p>
        </div>
        <AppSwitch
          accessibilityLabel={words.title}
          value={enabled}
          disabled={!canManage || mode === 'manual'}
          onValueChange={(value) => onChange({ ...form, enabled: value })}
        />
      </div>
      {mode === 'event' && (
        <>
          <h3 className={css.label}>{words.event}</h3>
          <p>{localizedConnectionName(t, entry?.type ?? source, sourceName)}</p>
        </>
      )}
      {mode === 'schedule' && <ScheduleFields {...props} />}
    </SurfaceCard>
  )
}
