export { createBackendClient } from './client.ts'
export { fetchWithAuthDeadline, withRequestDeadline } from './deadlines.ts'
export { isSupabaseConfigured, supabase } from './supabase.ts'
