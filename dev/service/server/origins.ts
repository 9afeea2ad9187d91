/** Pages of this service are served on the reader's own machine; no other site may use it from a browser. */
export const isOwnOrigin = (origin: string) => /^https?:\/\/(127\.0\.0\.1|localhost)(:\d+)?$/.test(origin)
