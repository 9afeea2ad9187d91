import { getSecureItem, removeSecureItem, setSecureItem } from '../../page/storage/index.ts'
import { createBackendClient } from '../../service/client.ts'

const {
  VITE_TALVEK_BACKEND_URL: url,
  VITE_TALVEK_BACKEND_KEY: key,
  VITE_TALVEK_PROJECT_REF: projectRef,
} = import.meta.env

/** Whether this build names a service. Without one the interface shows its demo chats and keeps to this device. */
export const isSupabaseConfigured = !!(url && key)

/** The one client of the page. Ask `isSupabaseConfigured` before using it. */
export const supabase = createBackendClient({
  url: url || 'http://localhost',
  key: key || 'not-configured',
  projectRef: projectRef || 'local',
  secure: { get: getSecureItem, set: setSecureItem, remove: removeSecureItem },
})
