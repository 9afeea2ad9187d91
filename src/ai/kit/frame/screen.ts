import { createContext } from 'react'

/** What a header tells the screen around it: its title names the page, and Escape leads where its arrow leads. */
export const ScreenFrame = createContext<{
  titleId: string
  leadsBack: (goBack: () => void) => void
} | null>(null)
