import { createContext, useContext, useMemo, type ReactNode } from 'react'
import { createStore, useStore } from 'zustand'

import type { AuthState } from './types.ts'
import type { Accounts, AuthActions } from './verbs.ts'

const AuthContext = createContext<Accounts | null>(null)

// For pages that show widgets and no people.
const nobody = {
  configured: false,
  store: createStore<AuthState>(() => ({ user: null, loading: false })),
} as unknown as Accounts

export function AuthProvider({ accounts = nobody, children }: { accounts?: Accounts; children: ReactNode }) {
  return <AuthContext value={accounts}>{children}</AuthContext>
}

/** The verbs alone, and the store for those who read one slice: never a reason to draw anew. */
export function useAccounts(): Accounts {
  const accounts = useContext(AuthContext)
  if (!accounts) throw new Error('useAuth must be used inside AuthProvider')
  return accounts
}

export function useAuth(): AuthActions & AuthState {
  const accounts = useAccounts()
  const state = useStore(accounts.store)
  return useMemo(() => ({ ...accounts, ...state }), [accounts, state])
}
