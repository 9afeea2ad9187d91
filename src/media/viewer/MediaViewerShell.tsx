/*
 * Draws the modal frame around a photo or film: title bar, menu, error line and toast. The caller
 * owns visibility, so the ways out merely call onClose and wait for visible to turn false. An
 * action that wants the viewer closed is parked in a ref meanwhile, and an effect runs it after
 * that change. Menu state is tied to what is on view, so it can't carry over to the next photo.
 */
import { arrowBack, ellipsisVertical } from 'ionicons/icons'
import { useEffect, useRef, useState, type ReactNode } from 'react'

import {
  HapticPressable,
  Icon,
  IconButton,
  Modal,
  Toast,
  usePressBeside,
  type IconDrawing,
  type ToastHandle,
} from '../../ui/index.ts'
import css from './MediaViewerShell.module.css'
import { useWayBack } from './useWayBack.ts'

export type MediaViewerAction = {
  id: string
  label: string
  icon: IconDrawing
  /**
   * Left out, the entry can be pressed.
   */
  disabled?: boolean
  danger?: boolean
  /** It begins once the viewer is gone. */
  closeViewer?: boolean
  onPress: () => void
}

export type Shown = {
  /** The viewer stays until the caller hides it, and is drawn until it has faded out. */
  visible: boolean
  /**
   * A request: nothing closes until the caller passes visible as false.
   */
  onClose: () => void
  onGone?: () => void
}

type Props = Shown & {
  title: string
  actions: readonly MediaViewerAction[]
  /** Names what is on view. */
  identity: string | undefined
  error?: string | undefined
  /** Said once, for a moment. */
  notice?: string | undefined
  children: ReactNode
}

/** The black frame around whatever fills the window, with its title, its menu and every way out. */
export function MediaViewerShell({
  visible,
  onClose,
  onGone,
  title,
  actions,
  identity,
  error,
  notice,
  children,
}: Props) {
  // One string for both things that shut the menu: going from "true a" to "true b", or to "false
  // a", makes it differ.
  const now = `${visible} ${identity}`
  const [menu, setMenu] = useState({ now, isOpen: false })
  // Set while rendering, so React renders again before it paints and the open menu isn't seen over
  // the next photo. The comparison keeps this from looping.
  if (menu.now !== now) setMenu({ now, isOpen: false })
  const { isOpen } = menu
  const openMenu = (open: boolean) => setMenu({ now, isOpen: open })

  /** Chosen for what is on view; it waits until nothing is. */
  const afterwards = useRef<() => void>(undefined)
  // The ref is emptied on each change of visible or identity, but its action runs only if the
  // viewer is now hidden. A change of photo while visible therefore drops what was waiting. It
  // doesn't wait for the fade-out, which onGone reports.
  useEffect(() => {
    const run = afterwards.current
    afterwards.current = undefined
    if (!visible) run?.()
  }, [visible, identity])

  const toast = useRef<ToastHandle>(null)
  // The same notice isn't repeated on a plain render; it has to go away and come back, or the
  // viewer be shown anew.
  useEffect(() => {
    if (visible && notice) toast.current!.show(notice)
  }, [visible, notice])

  // Takes one layer at a time: an open menu first, then the viewer. The arrow in the title bar
  // skips this and closes at once.
  const back = () => (isOpen ? openMenu(false) : onClose())
  useWayBack(visible, back)
  const beside = usePressBeside(onClose)

  // Without closeViewer the action runs at once and the viewer stays, as with saving.
  function choose({ closeViewer, onPress }: MediaViewerAction) {
    openMenu(false)
    if (!closeViewer) return onPress()
    // Stored before onClose, because the effect that picks it up follows from the change onClose
    // asks for.
    afterwards.current = onPress
    onClose()
  }

  return (
    <Modal visible={visible} onRequestClose={back} onGone={onGone} label={title}>
      <div className={css.surface} data-testid="media-viewer-surface">
        <div className={css.stage} inert={isOpen} {...beside}>
          {children}
        </div>
        <header className={css.bar} data-testid="media-viewer-titlebar">
          <IconButton
            icon={arrowBack}
            iconSize={26}
            label="Назад в чат"
            className={css.key}
            onPress={onClose}
          />
          <h2 className={css.title}>{title}</h2>
          <IconButton
            icon={ellipsisVertical}
            iconSize={23}
            label="Действия с медиа"
            className={css.key}
            aria-expanded={isOpen}
            onPress={() => openMenu(!isOpen)}
          />
        </header>
        {error && (
          <p className={css.error} role="alert">
            {error}
          </p>
        )}
        {isOpen && (
          <div className={css.menu} data-testid="media-viewer-menu">
            <button
              type="button"
              tabIndex={-1}
              aria-label="Закрыть меню медиа"
              onClick={() => openMenu(false)}
            />
            <div className={css.actions}>
              {actions.map((action, index) => (
                <HapticPressable
                  key={action.id}
                  className={action.danger ? css.danger : css.action}
                  disabled={action.disabled}
                  autoFocus={index === 0}
                  onPress={() => choose(action)}
                >
                  <Icon icon={action.icon} size={23} />
                  {action.label}
                </HapticPressable>
              ))}
            </div>
          </div>
        )}
        <div className={css.notice}>
          <Toast key={identity} ref={toast} dark placement="bottom" />
        </div>
      </div>
    </Modal>
  )
}
