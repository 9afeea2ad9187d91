import { createContext, useContext, type ReactNode } from 'react'
import { createStore, useStore, type StoreApi } from 'zustand'

import type { AuthActions, AuthState } from './types.ts'

export type Accounts = AuthActions & { store: StoreApi<AuthState> }

const AuthContext = createContext<Accounts | null>(null)

// Until sign-in is built, nobody is signed in.
const nobody = {
  configured: false,
  store: createStore<AuthState>(() => ({ user: null, loading: false })),
} as unknown as Accounts

export function AuthProvider({ accounts = nobody, children }: { accounts?: Accounts; children: ReactNode }) {
  return <AuthContext value={accounts}>{children}</AuthContext>
}

export function useAuth(): AuthActions & AuthState {
  const accounts = useContext(AuthContext)
  if (!accounts) throw new Error('useAuth must be used inside AuthProvider')
  const { user, loading } = useStore(accounts.store)
  return { ...accounts, user, loading }
}
