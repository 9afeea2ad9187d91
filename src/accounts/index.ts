export { createAccounts } from './accounts.ts'
export { AuthProvider, useAuth } from './AuthProvider.tsx'
export type * from './types.ts'
