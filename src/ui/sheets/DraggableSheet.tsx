import { Children, useEffect, useLayoutEffect, useRef, type ReactNode } from 'react'
import css from './DraggableSheet.module.css'
import { createSheetDrag, type SheetDrag } from './sheetDrag.ts'

type Props = {
  children: ReactNode
  visible: boolean
  /** Asked for; the sheet stays until `visible` turns false. */
  onClose: () => void
  /** The sheet can't be moved for now, for example while a request runs. */
  disabled?: boolean
  /** False takes the handle away altogether. */
  enabled?: boolean
  /** The first child is a heading by which the sheet can be dragged too. */
  dragHeading?: boolean
  className?: string | undefined
  testID?: string | undefined
}

/** A panel that follows a downward drag of its handle and closes when the drag was long or fast enough. */
export function DraggableSheet({
  children,
  visible,
  onClose,
  disabled = false,
  enabled = true,
  dragHeading = false,
  className,
  testID,
}: Props) {
  const sheet = useRef<HTMLDivElement>(null)
  const region = useRef<HTMLDivElement>(null)
  const latest = useRef({ visible, onClose, disabled, enabled })
  useLayoutEffect(() => {
    latest.current = { visible, onClose, disabled, enabled }
  })

  const drag = useRef<SheetDrag>(undefined)
  useEffect(() => {
    if (!enabled) return undefined
    drag.current = createSheetDrag({
      sheet: sheet.current!,
      region: region.current!,
      mayClose: () => latest.current.visible && latest.current.enabled && !latest.current.disabled,
      onClose: () => latest.current.onClose(),
    })
    return () => drag.current?.stop()
  }, [enabled])

  // A sheet that slid out is back in its place when it is shown again.
  useLayoutEffect(() => {
    if (visible) drag.current?.reset()
  }, [visible])

  const [heading, ...rest] = dragHeading ? Children.toArray(children) : [null, children]

  return (
    <div ref={sheet} className={className ? `${css.sheet} ${className}` : css.sheet} data-testid={testID}>
      {enabled ? (
        <div ref={region} className={css.region}>
          <button
            type="button"
            className={css.handle}
            aria-label="Закрыть панель"
            aria-description="Потяните вниз, чтобы закрыть"
            disabled={disabled}
            // A pointer drags it; only keys and screen readers press it.
            onClick={(event) => event.detail === 0 && onClose()}
          />
          {heading}
        </div>
      ) : (
        heading
      )}
      {rest}
    </div>
  )
}
