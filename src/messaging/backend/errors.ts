/** What the service says of a request that it refused; nothing when it never answered. */
export const codeOf = (error: unknown) => (error as { code?: string } | null)?.code ?? ''
