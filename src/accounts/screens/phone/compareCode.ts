/** What people compare on two screens: the request has the same id on both. */
export const compareCode = (requestId: string) => requestId.slice(-6).toUpperCase()
