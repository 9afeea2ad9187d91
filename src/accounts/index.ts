export { createAccounts } from './accounts.ts'
export { AuthProvider, useAuth } from './AuthProvider.tsx'
export { AuthFlowError } from './failures.ts'
export type * from './types.ts'
