interface ImportMetaEnv {
  readonly VITE_TALVEK_BACKEND_URL?: string
  readonly VITE_TALVEK_BACKEND_KEY?: string
  readonly VITE_TALVEK_PROJECT_REF?: string
}
