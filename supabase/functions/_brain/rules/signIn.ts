/** What a page hears that waits for a sign-in in the browser. It asks with the `state` of the address it has opened. */
export type SignInOutcome = { status: 'pending' } | { status: 'success' } | { status: 'error'; code: string }
