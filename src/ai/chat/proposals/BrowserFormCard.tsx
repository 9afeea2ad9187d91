/*
 * Draws the form held in the store of `form` and turns presses into calls on it; the card keeps no
 * state of its own. The stage of the action decides nearly everything: the head, whether the site
 * is named, and which button `NextStep` offers. A press starts a step in `form`, the store
 * changes, and the card is drawn again from the new stage.
 */
import {
  checkmark,
  checkmarkCircle,
  globeOutline,
  handLeftOutline,
  openOutline,
  scanOutline,
  send,
  shieldOutline,
} from 'ionicons/icons'
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { Button, Icon } from '../../../ui/index.ts'
import { ConfirmSheet } from '../../../ui/sheets/index.ts'
import card from '../cards/card.module.css'
import type { BrowserForm, FormAction } from './form.ts'
import { hintOf, shownFields, siteHost, titleOf } from './formWords.ts'
import { ProposalCard } from './ProposalCard.tsx'
import css from './proposals.module.css'

/** A form on a web site: what would be entered, how it looks filled in, and what came of it. */
export function BrowserFormCard({ form, busy }: { form: BrowserForm; busy: boolean }) {
  const { t } = useTranslation()
  const { action, isBusy, isConfirming } = useStore(form.store)
  // Must stay below the hooks: React needs them called in the same order on every render, also
  // while no form is open.
  if (!action) return null
  // An uncertain end is an end too: it gets the same check mark, but in the warning tone, and no
  // further button.
  const isOver = action.stage === 'submitted' || action.stage === 'uncertain'
  const hint = hintOf(action)
  // Not every stage has a screenshot, hence the `in` test. An empty one counts as none, so no
  // broken image is drawn.
  const picture = 'screenshot' in action && action.screenshot

  return (
    <ProposalCard
      icon={isOver ? checkmarkCircle : globeOutline}
      tone={isOver ? (action.stage === 'submitted' ? 'good' : 'warning') : undefined}
      kind={t('browserAction.title')}
      sentence={t(titleOf(action))}
      onClose={() => void form.close()}
      disabled={isBusy || busy}
      next={<NextStep form={form} action={action} isBusy={isBusy} disabled={busy} />}
    >
      {!isOver && <Site {...(action.stage === 'proposal' ? action.draft : action)} />}
      <dl className={css.fields}>
        {shownFields(action).map(({ key, label, value }) => (
          <div key={key}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      {picture && (
        <div className={css.picture}>
          <img src={`data:${action.mimeType};base64,${picture}`} alt={t('browserAction.ready')} />
        </div>
      )}
      {hint && <p className={css.hint}>{t(hint)}</p>}
      <ConfirmSheet
        visible={isConfirming && action.stage === 'ready'}
        title={t('browserAction.confirmTitle')}
        message={t('browserAction.confirmMessage')}
        confirmLabel={t('browserAction.submit')}
        tone="primary"
        busy={isBusy}
        onClose={() => form.confirm(false)}
        onConfirm={() => void form.submit()}
      />
    </ProposalCard>
  )
}

function Site({ siteUrl, siteTitle }: { siteUrl: string; siteTitle: string }) {
  // The host is shown even beside a title, so the reader sees where the form goes. Without a title
  // the host stands in both places.
  const host = siteHost(siteUrl)
  return (
    <p className={css.site}>
      <Icon icon={shieldOutline} size={18} />
      <b>{siteTitle || host}</b>
      <span>{host}</span>
    </p>
  )
}

type NextStepProps = { form: BrowserForm; action: FormAction; isBusy: boolean; disabled: boolean }

function NextStep({ form, action, isBusy, disabled }: NextStepProps) {
  const { t } = useTranslation()
  // Shared by the main button of each stage. The muted button further down doesn't take these, so
  // it has to combine `disabled` and `isBusy` itself.
  const button = { className: card.button, busy: isBusy, disabled }
  if (action.stage === 'proposal') {
    return (
      <Button {...button} icon={scanOutline} onPress={() => void form.prepare()}>
        {t('browserAction.prepare')}
      </Button>
    )
  }
  if (action.stage === 'ready') {
    // This press only opens the confirmation sheet; `form.submit` is called from there.
    return (
      <Button {...button} icon={send} onPress={() => form.confirm(true)}>
        {t('browserAction.submit')}
      </Button>
    )
  }
  if (action.stage !== 'human_required') return null
  // In this mode the person sends the form on the site themselves, so the words ask for that and
  // not for help with a step.
  const isByHand = action.humanMode === 'submission'
  // `openSite` sets `opened`, which swaps the single button for the pair below. A new reply comes
  // without it, so another human step begins with the single button again.
  if (!action.opened) {
    return (
      <Button
        {...button}
        icon={isByHand ? openOutline : handLeftOutline}
        onPress={() => void form.openSite()}
      >
        {t(isByHand ? 'browserAction.openSite' : 'browserAction.help')}
      </Button>
    )
  }
  return (
    <>
      <Button {...button} icon={checkmark} onPress={() => void form.resume()}>
        {t(isByHand ? 'browserAction.manualDone' : 'browserAction.continueAfterHuman')}
      </Button>
      <Button
        look="muted"
        className={card.quiet}
        disabled={disabled || isBusy}
        onPress={() => void form.openSite()}
      >
        {t(isByHand ? 'browserAction.openSite' : 'browserAction.openAgain')}
      </Button>
    </>
  )
}
