export { createBackendClient } from './client.ts'
export { withFunctionErrors } from './functionErrors.ts'
export { fetchWithAuthDeadline, withRequestDeadline } from './deadlines.ts'
export { isSupabaseConfigured, supabase } from './supabase.ts'
