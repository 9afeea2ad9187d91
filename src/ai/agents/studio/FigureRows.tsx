/*
 * Sets pairs of title and value in a card; the title is also the React key, so titles in one list
 * must differ.
 */
import { SurfaceCard } from '../../kit/index.ts'
import css from './FigureRows.module.css'

export const FigureRows = ({ rows }: { rows: readonly (readonly [title: string, value: string])[] }) => (
  <SurfaceCard>
    <dl className={css.rows}>
      {rows.map(([title, value]) => (
        <div key={title}>
          <dt>{title}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  </SurfaceCard>
)
