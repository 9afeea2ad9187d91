export { createAccounts } from './accounts.ts'
export { AuthProvider, useAuth } from './AuthProvider.tsx'
export { isTemporary } from './temporary.ts'
export type * from './types.ts'
