interface ImportMetaEnv {
  readonly VITE_TALVEK_BACKEND_URL?: string
  readonly VITE_TALVEK_BACKEND_KEY?: string
  /** Where the function `cloud` answers, when that isn't the service's own address. */
  readonly VITE_TALVEK_CLOUD_URL?: string
  readonly VITE_TALVEK_PROJECT_REF?: string
  readonly VITE_TALVEK_AI_PLATFORM_ENABLED?: string
  readonly VITE_TALVEK_PHONE_AUTH_ENABLED?: string
  /** Separated by commas: they help calls where the service lends no relay. */
  readonly VITE_TALVEK_STUN_URLS?: string
  readonly VITE_TALVEK_ARTWORK_HOST?: string
  /** The host of links to bots, channels and invitations. */
  readonly VITE_TALVEK_WEB_DOMAIN?: string
}
