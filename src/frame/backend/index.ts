export { isSupabaseConfigured, supabase } from './supabase.ts'
