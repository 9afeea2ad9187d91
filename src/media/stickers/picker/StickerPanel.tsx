/*
 * Shows the stickers of one category as a scrolling grid, with tabs for the packs and a search.
 * The sections, with the recent stickers first, are filtered and laid out as rows with fixed
 * offsets, and just the rows near the view are put in the page. Scroll position and size are kept
 * in `view`, from which follow the columns, the rows drawn, the stickers that move and the chosen
 * tab. Layout effects correct the scroll position before the browser paints, so their order and
 * their dependencies matter.
 */
import { close, closeCircle, search, timeOutline } from 'ionicons/icons'
import {
  type CSSProperties,
  useCallback,
  useDeferredValue,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon, IconButton, SearchField, useReducedMotion } from '../../../ui/index.ts'
import { stickerById, stickerPacks, type CatalogueSticker, type StickerCategory } from '../catalogue/index.ts'
import { moveInGrid } from './gridKeys.ts'
import { gridOf, inView, pickerRows, type Section } from './rows.ts'
import { filterStickerPacks } from './search.ts'
import { StickerCell } from './StickerCell.tsx'
import css from './StickerPanel.module.css'
import { StickerPreview } from './StickerPreview.tsx'

/**
 * Stands in for a pack's id in the recent section.
 */
const RECENT = 'recent'
/** More at once would be a restless sight, and work for the machine. */
const MOVING = 12
/** The panel stands, and nobody scrolls any more. */
const REST_MS = 120

type Props = {
  category: StickerCategory
  /** Newest first. */
  recentIds: readonly string[]
  sendingId?: string | undefined
  /**
   * Passed on to the cells. Search, tabs and preview don't look at it.
   */
  disabled: boolean
  /** Somebody can see them. */
  mayMove: boolean
  onSend: (stickerId: string) => void
  /** Whether the search holds the keyboard. */
  onSearchFocus?: (focused: boolean) => void
}

export default function StickerPanel({
  category,
  recentIds,
  sendingId,
  disabled,
  mayMove,
  onSend,
  onSearchFocus,
}: Props) {
  const { t } = useTranslation()
  const still = useReducedMotion()
  const scroller = useRef<HTMLDivElement>(null)
  // A width to begin with, until `look` measures the real one before the first paint.
  const [view, setView] = useState({ width: 320, height: 0, top: 0 })
  // Null while the search is closed, an empty string while it is open with nothing typed.
  const [query, setQuery] = useState<string | null>(null)
  // May lag behind `query` while somebody types. The rows follow this one, so code that scrolls
  // must go by it and not by `query`.
  const wanted = useDeferredValue(query ?? '')
  const [held, setHeld] = useState<CatalogueSticker | null>(null)
  // Keeps its identity, so the preview doesn't take its listeners off and on at each render.
  const letGo = useCallback(() => setHeld(null), [])
  /** Chosen with its tab. It stays chosen until somebody scrolls: the last packs can't stand at the top. */
  const [pressed, setPressed] = useState<string | null>(RECENT)

  const sections = useMemo(() => {
    const packs = stickerPacks.filter((pack) => pack.category === category)
    const known = new Set(packs.map(({ id }) => id))
    // The set drops repeated ids and keeps the order. An id that the catalogue doesn't know adds
    // nothing.
    const stickers = [...new Set(recentIds)].flatMap((id) => stickerById.get(id) ?? [])
    // Recent stickers of the other category are left out.
    const recent = stickers.filter(({ packId }) => known.has(packId))
    // The recent section comes first even when it is empty: `sections[0]` is read as such further
    // down.
    return [{ id: RECENT, title: t('stickers.recent'), stickers: recent } satisfies Section, ...packs]
  }, [category, recentIds, t])
  const { columns, cell } = gridOf(view.width)
  const rows = useMemo(
    () => pickerRows(filterStickerPacks(sections, wanted), { columns, cell }),
    [sections, wanted, columns, cell],
  )
  // `drawn` is what gets rendered, `seen` decides what moves, which tab is marked and which cell
  // the Tab key reaches.
  const { drawn, seen } = inView(rows, view)
  // Joined into one string, so that an unchanged set compares as equal and doesn't start the wait
  // again. The row's key goes before the id because a sticker may stand among the recent ones and
  // in its pack, and the two cells move separately.
  const moving = useRested(
    still || !mayMove
      ? ''
      : seen
          .flatMap(({ key, stickers }) => stickers.map(({ id }) => key + id))
          .slice(0, MOVING)
          .join(),
  )
  // A pressed tab wins. After scrolling, the topmost visible section is marked.
  const chosen = pressed ?? seen[0]?.sectionId ?? RECENT

  const look = useCallback(() => {
    const { clientWidth: width, clientHeight: height, scrollTop: top } = scroller.current!
    // Returning the old object when nothing has changed spares a render.
    setView((before) =>
      before.width === width && before.height === height && before.top === top
        ? before
        : { width, height, top },
    )
  }, [])
  // Measures once at the start and then whenever the scroller changes its size.
  useLayoutEffect(() => {
    look()
    const resizing = new ResizeObserver(look)
    resizing.observe(scroller.current!)
    return () => resizing.disconnect()
  }, [look])

  // Another search or width begins at the top, or at the pack whose tab has ended the search.
  useLayoutEffect(() => {
    // The first row of the pressed section. With nothing pressed, or when that section isn't among
    // the rows, the list goes to the top.
    const title = rows.find(({ sectionId }) => sectionId === pressed)
    scroller.current!.scrollTop = title?.offset ?? 0
    look()
    // eslint-disable-next-line react/exhaustive-deps -- neither a new sticker among the recent ones nor a press moves the list
  }, [wanted, columns, cell, look])

  // A row that comes in above moves nothing under the pointer.
  const recentRows = Math.ceil(sections[0].stickers.length / columns)
  // What the last run saw. It starts with the present values, so the first run adds nothing.
  const before = useRef({ recentRows, columns })
  useLayoutEffect(() => {
    // With 5 columns, a sixth recent sticker turns one row into two: `added` is 1 and the list
    // scrolls down by one cell. After a change of columns the counts can't be compared, and the
    // effect above has already placed the list.
    const added = before.current.columns === columns ? recentRows - before.current.recentRows : 0
    before.current = { recentRows, columns }
    // Not during a search, where the rows are those found and this count doesn't describe them.
    if (added && !wanted) scroller.current!.scrollTop += added * cell
  }, [recentRows, columns, cell, wanted])

  /** What is found is shown from its beginning. */
  function find(text: string | null) {
    // Without a pressed tab, the effect above takes the new results to the top.
    setPressed(null)
    setQuery(text)
  }

  function jump(section: Section) {
    setPressed(section.id)
    // Ends the search but leaves its field open. The full rows aren't there yet, so the effect
    // above does the scrolling once `wanted` is empty.
    if (query) setQuery('')
    const title = rows.find(({ sectionId }) => sectionId === section.id)
    // Without a search `wanted` doesn't change and that effect doesn't run, so the list is
    // scrolled here.
    if (title && !wanted) scroller.current!.scrollTop = title.offset
  }

  // Tells the parent that the keyboard is free again when the panel goes away with the search
  // still focused.
  useEffect(() => () => onSearchFocus?.(false), [onSearchFocus])

  return (
    <div
      className={css.panel}
      style={{ '--cell': `${cell}px` } as CSSProperties}
      onPointerDown={(event) => {
        // Whoever sends a sticker goes on writing.
        if ((event.target as Element).closest('button')) event.preventDefault()
      }}
    >
      <div className={css.tools}>
        <IconButton
          icon={query === null ? search : close}
          label={t('stickers.search')}
          className={css.tool}
          aria-expanded={query !== null}
          onPress={() => find(query === null ? '' : null)}
        />
        <Tabs sections={sections} chosen={chosen} onPress={jump} />
      </div>
      {query !== null && (
        <div
          className={css.search}
          onFocus={() => onSearchFocus?.(true)}
          onBlur={() => onSearchFocus?.(false)}
        >
          <SearchField label={t('stickers.search')} value={query} onChangeText={find} autoFocus />
          {query && (
            <IconButton
              icon={closeCircle}
              label={t('stickers.clearSearch')}
              className={css.clear}
              onPress={() => find('')}
            />
          )}
        </div>
      )}
      <div
        ref={scroller}
        className={css.scroller}
        onScroll={look}
        onWheel={() => setPressed(null)}
        onPointerDown={(event) => event.target === event.currentTarget && setPressed(null)}
        onKeyDown={(event) => {
          // Moving by keys counts as scrolling when `moveInGrid` answers with something true: the
          // tab then follows the view again.
          if (moveInGrid(event)) setPressed(null)
        }}
      >
        {!rows.length && <p className={css.nothing}>{t('stickers.noResults')}</p>}
        <div style={{ height: rows.at(-1) && rows.at(-1)!.offset + rows.at(-1)!.height }}>
          {drawn.map(({ key, title, offset, height, stickers, sectionId }) =>
            title ? (
              <h3 key={key} className={css.title} style={{ top: offset, height }}>
                {title}
                {sectionId === RECENT && !sections[0].stickers.length && (
                  <small className={css.hint}>{t('stickers.empty')}</small>
                )}
              </h3>
            ) : (
              <div key={key} className={css.row} style={{ top: offset, height }} data-row>
                {stickers.map((sticker) => (
                  <StickerCell
                    key={sticker.id}
                    sticker={sticker}
                    moving={moving.includes(key + sticker.id)}
                    sending={sendingId === sticker.id}
                    disabled={disabled}
                    tabIndex={sticker === seen.find((row) => row.stickers.length)?.stickers[0] ? 0 : -1}
                    onSend={onSend}
                    onHold={setHeld}
                  />
                ))}
              </div>
            ),
          )}
        </div>
      </div>
      {held && <StickerPreview sticker={held} onEnd={letGo} />}
    </div>
  )
}

/** What is true once it has stayed the same for a moment. */
function useRested(value: string): readonly string[] {
  // The last value that stood still. It remains in use while a new one waits its turn.
  const [rested, setRested] = useState('')
  useEffect(() => {
    // A change within the wait clears this timer and starts another, so steady scrolling sets
    // nothing new in motion.
    const resting = setTimeout(() => setRested(value), REST_MS)
    return () => clearTimeout(resting)
  }, [value])
  // The same list until the value changes. An empty string gives a list with one empty entry,
  // which matches no cell.
  return useMemo(() => rested.split(','), [rested])
}

function Tabs({
  sections,
  chosen,
  onPress,
}: {
  sections: readonly Section[]
  chosen: string
  onPress: (section: Section) => void
}) {
  const strip = useRef<HTMLDivElement>(null)
  // Runs when the choice changes, by a press or by scrolling the list.
  useLayoutEffect(() => {
    const { current } = strip
    // Brings the chosen tab to the middle of the strip. A tab 40 wide at 400, in a strip 300 wide,
    // gives 400 - (300 - 40) / 2 = 270. The browser keeps the result within the ends of the strip.
    const tab = current!.querySelector<HTMLElement>('[aria-selected=true]')
    if (tab)
      current!.scrollTo({
        left: tab.offsetLeft - (current!.clientWidth - tab.clientWidth) / 2,
        behavior: 'smooth',
      })
  }, [chosen])
  return (
    <div ref={strip} className={css.tabs} role="tablist">
      {sections.map((section) => (
        <HapticPressable
          key={section.id}
          role="tab"
          className={css.tool}
          aria-label={section.title}
          aria-selected={section.id === chosen}
          onPress={() => onPress(section)}
        >
          {section.id === RECENT ? (
            <Icon icon={timeOutline} />
          ) : (
            <img src={section.stickers[0].poster} alt="" draggable={false} />
          )}
        </HapticPressable>
      ))}
    </div>
  )
}
