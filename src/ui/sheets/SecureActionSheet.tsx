/*
 * Shows a titled list of actions, as a draggable sheet at the lower edge or, when the caller asks
 * for it and the window is wide, as a card in the middle. Both forms share the titles and the
 * rows, and their cancel buttons and grounds lead to `onClose`. The card sits straight in a Modal
 * and so has no drag. Pressing a row runs that action's `onPress` and nothing else.
 */
import { chevronForward, close, ellipsisHorizontal } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { moveWithArrows } from '../controls/arrowKeys.ts'
import { Button, IconButton } from '../controls/Button.tsx'
import { HapticPressable } from '../controls/HapticPressable.tsx'
import { Icon, type IconDrawing } from '../Icon.tsx'
import { Modal, type ModalMoments } from '../Modal.tsx'
import { useWideWindow } from '../useWideWindow.ts'
import { Backdrop, BottomSheet } from './BottomSheet.tsx'
import css from './SecureActionSheet.module.css'

export type SheetAction = {
  /**
   * Serves as the React key of the row, so it must be unique within one list.
   */
  id: string
  title: string
  detail?: string | undefined
  icon: IconDrawing
  /**
   * Wins over `featured`: an action with both gets the danger look alone.
   */
  tone?: 'danger'
  /** The highlighted one. */
  featured?: boolean
  /** The sheet doesn't close itself: an action hides it first. */
  onPress: () => void
}

type Props = ModalMoments & {
  visible: boolean
  title: string
  subtitle?: string | undefined
  actions: readonly SheetAction[]
  onClose: () => void
  /** A card in the middle of a wide window, in place of a sheet at its lower edge. */
  desktopCentered?: boolean
}

/**
 * A `desktopCentered` menu is a sheet at 899 px and a card at 900 px. Crossing that width while it
 * is open changes the component type, so React unmounts one Modal and mounts another.
 */
export function SecureActionSheet({ desktopCentered, ...props }: Props) {
  const wide = useWideWindow()
  return desktopCentered && wide ? <CenteredCard {...props} /> : <ActionSheet {...props} />
}

/**
 * `modal` carries `visible` and the two moments on to BottomSheet. With `dragHeading` the first
 * child becomes part of the drag region, so the header must stay first.
 */
function ActionSheet({ title, subtitle, actions, onClose, ...modal }: Props) {
  const { t } = useTranslation()
  return (
    <BottomSheet {...modal} label={title} onClose={onClose} dragHeading className={css.sheet}>
      <header className={css.heading}>
        <span className={css.tile}>
          <Icon icon={ellipsisHorizontal} />
        </span>
        <Titles title={title} subtitle={subtitle} />
      </header>
      <div className={css.list} onKeyDown={moveWithArrows}>
        <ActionRows actions={actions} className={css.row} />
      </div>
      <Button look="muted" className={css.cancel} onPress={onClose}>
        {t('common.cancel')}
      </Button>
    </BottomSheet>
  )
}

function CenteredCard({ visible, onShown, onGone, ...card }: Props) {
  return (
    <Modal
      visible={visible}
      label={card.title}
      onRequestClose={card.onClose}
      onShown={onShown}
      onGone={onGone}
    >
      <div className={css.ground}>
        <Backdrop onPress={card.onClose} />
        <ActionCard {...card} />
      </div>
    </Modal>
  )
}

/**
 * Knows nothing of visibility or of a Modal around it; its type leaves those props out, so whoever
 * renders it decides when it is there.
 */
export function ActionCard({
  title,
  subtitle,
  actions,
  onClose,
}: Omit<Props, 'visible' | keyof ModalMoments>) {
  const { t } = useTranslation()
  return (
    <section className={css.card} data-testid="desktop-create-menu">
      <header className={css.cardHeading}>
        <Titles title={title} subtitle={subtitle} />
        <IconButton icon={close} label={t('common.close')} className={css.close} onPress={onClose} />
      </header>
      <div className={css.cards} onKeyDown={moveWithArrows}>
        <ActionRows actions={actions} className={css.rowCard} />
      </div>
      <Button look="muted" className={css.cancel} onPress={onClose}>
        {t('common.cancel')}
      </Button>
    </section>
  )
}

function Titles({ title, subtitle }: { title: string; subtitle: string | undefined }) {
  return (
    <div className={css.titles}>
      <h2>{title}</h2>
      {subtitle && <p>{subtitle}</p>}
    </div>
  )
}

/**
 * The first row alone is marked for focus. The others get undefined, because React would write
 * `false` into a data attribute as text and the attribute would still be present.
 */
const ActionRows = ({ actions, className }: Pick<Props, 'actions'> & { className: string | undefined }) =>
  actions.map((action, index) => (
    <ActionRow
      key={action.id}
      action={action}
      className={className}
      data-autofocus={index === 0 || undefined}
    />
  ))

type RowProps = { action: SheetAction; className: string | undefined; 'data-autofocus'?: true | undefined }

function ActionRow({ action, className, ...rest }: RowProps) {
  const look = action.tone === 'danger' ? css.danger : action.featured ? css.featured : undefined
  return (
    <HapticPressable
      {...rest}
      className={[css.action, className, look].filter(Boolean).join(' ')}
      onPress={action.onPress}
    >
      <span className={css.tile}>
        <Icon icon={action.icon} />
      </span>
      <span className={css.text}>
        <b>{action.title}</b>
        {action.detail && <small>{action.detail}</small>}
      </span>
      <Icon icon={chevronForward} size={16} className={css.chevron} />
    </HapticPressable>
  )
}
