import css from './blank.module.css'

/**
 * Sizes are in pixels. With `lines` at 0 the bubble stays a plain block without bars of text.
 */
type Shape = { own?: true; width: number; height: number; lines: number }

/**
 * Order and length never change while it is drawn, so the index can serve as key.
 */
const shapes: readonly Shape[] = [
  { width: 248, height: 54, lines: 2 },
  { own: true, width: 176, height: 40, lines: 1 },
  { width: 292, height: 172, lines: 0 },
  { own: true, width: 224, height: 48, lines: 2 },
  { width: 260, height: 62, lines: 2 },
  { own: true, width: 236, height: 146, lines: 0 },
  { width: 238, height: 52, lines: 1 },
  { own: true, width: 196, height: 44, lines: 1 },
  { width: 284, height: 74, lines: 3 },
]

/** Stands in for messages that are still on their way. A wait too short to notice shows nothing. */
export const HistoryLoadingSkeleton = () => (
  <div className={css.skeleton} role="status" aria-label="Загрузка истории сообщений">
    {[...shapes, ...shapes].map(({ own, width, height, lines }, index) => (
      <div key={index} className={own ? css.ownShape : css.shape} style={{ width, height }}>
        {Array.from({ length: lines }, (_, line) => (
          <span key={line} />
        ))}
      </div>
    ))}
  </div>
)
