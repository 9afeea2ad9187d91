const domain = import.meta.env.VITE_TALVEK_WEB_DOMAIN ?? 'talvek.invalid'

/** The public address of a bot, a channel or an invitation, which Talvek opens itself where it is installed. */
export const webLink = (path: string) => `https://${domain}${path}`
