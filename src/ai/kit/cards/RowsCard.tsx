import type { ReactNode } from 'react'
import { SurfaceCard } from './SurfaceCard.tsx'

/** Rows that share one border. */
export const RowsCard = ({ children }: { children: ReactNode }) => (
  <SurfaceCard style={{ padding: 0, overflow: 'hidden' }}>{children}</SurfaceCard>
)
