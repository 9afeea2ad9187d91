import { createContext, use, useContext, type ReactNode } from 'react'
import type { Ai } from './createAi.ts'

/** Gives the same promise each time: the platform's code is fetched by the first screen that needs it. */
export type LoadAi = () => Promise<Ai>

const AiContext = /* @__PURE__ */ createContext<LoadAi | null>(null)

export function AiProvider({ load, children }: { load: LoadAi | null; children: ReactNode }) {
  return <AiContext value={load}>{children}</AiContext>
}

/** For what is there for everybody, and for more where the AI platform is switched on. */
export const useLoadAi = (): LoadAi | null => useContext(AiContext)

/** For screens that are there only while the AI platform is switched on. */
export function useAi(): Ai {
  const load = useContext(AiContext)
  if (!load) throw new Error('useAi must be used where the AI platform is switched on')
  return use(load())
}
