export { AuthProvider, useAuth, type Accounts } from './AuthProvider.tsx'
export type * from './types.ts'
