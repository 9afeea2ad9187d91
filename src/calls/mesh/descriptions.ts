// What tells one description of a connection from another.

/** Changes with each restart, and every candidate names the one it belongs to. */
export const userNameOf = (sdp: string) => /^a=ice-ufrag:(\S+)/m.exec(sdp)?.[1]

/** Each connection has its own: another one means that the other side's page was loaded anew. */
export const fingerprintOf = (sdp: string) => /^a=fingerprint:(\S+ \S+)/m.exec(sdp)?.[1]
