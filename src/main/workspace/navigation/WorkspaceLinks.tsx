/*
 * Draws the row of workspace links with a scrollbar of its own. The scroller element holds the
 * true offset, and the state only mirrors it. A scroll or a change of size runs measure, whose
 * metrics redraw the scrollbar; a drag or a key there scrolls the element, and its scroll event
 * runs measure again.
 */
import { useCallback, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import { DesktopWorkspaceScrollbar } from './DesktopWorkspaceScrollbar.tsx'
import css from './WorkspaceLinks.module.css'
import { isInside, workspaceLinks } from './workspaceLinks.ts'

/**
 * The scrollbar's aria-controls points here. Ids must be unique, so a page has room for one such
 * row.
 */
const SCROLLER_ID = 'ruvo-workspace-scroll'

export function WorkspaceLinks({ path }: { path: string }) {
  const { t } = useTranslation()
  const router = useRouter()
  const scroller = useRef<HTMLDivElement>(null)
  // All zeros until the first measurement, and with these the scrollbar draws nothing.
  const [metrics, setMetrics] = useState({ viewportWidth: 0, contentWidth: 0, offset: 0 })

  // Stays the same function between renders; otherwise each measurement would make the effect
  // below disconnect and observe anew.
  const measure = useCallback(() => {
    if (!scroller.current) return // the chats are covered already
    const { clientWidth, scrollWidth, scrollLeft } = scroller.current
    setMetrics({ viewportWidth: clientWidth, contentWidth: scrollWidth, offset: scrollLeft })
  }, [])
  // It ends before the bar is gone: one that shrinks to nothing would still be told.
  useLayoutEffect(() => {
    // An observer also reports once when it begins to observe, which gives the first metrics
    // without any resize.
    const resizing = new ResizeObserver(measure)
    resizing.observe(scroller.current!)
    return () => resizing.disconnect()
  }, [measure])

  return (
    <nav className={css.bar} data-testid="desktop-workspace-navigation">
      <div ref={scroller} id={SCROLLER_ID} className={css.links} onScroll={measure}>
        {workspaceLinks.map((link) => (
          <HapticPressable
            key={link.id}
            className={css.link}
            aria-current={isInside(link, path) ? 'page' : undefined}
            onPress={() => router.navigate(link.href)}
          >
            <Icon icon={link.icon} size={17} />
            {t(link.label)}
          </HapticPressable>
        ))}
      </div>
      <DesktopWorkspaceScrollbar
        {...metrics}
        controls={SCROLLER_ID}
        onScroll={(left) => scroller.current!.scrollTo({ left, behavior: 'instant' })}
      />
    </nav>
  )
}
