// What Postgres and this folder throw, in the form that the public client hands to the page.

type Failure = { code?: string; message: string; details?: string | null; hint?: string | null }

export function restError(error: unknown, signedIn: boolean) {
  const { code, message, details, hint } = error as Failure
  if (!code) throw error
  return {
    status: statusOf(code, signedIn),
    body: { code, message, details: details ?? null, hint: hint ?? null },
  }
}

function statusOf(code: string, signedIn: boolean) {
  switch (code) {
    case '42501':
      return signedIn ? 403 : 401
    case '23503':
    case '23505':
      return 409
    case '42P01':
    case '42883':
    case 'PGRST202':
      return 404
    case 'PGRST116':
      return 406
    case '57014': // ran into the time limit
      return 504
  }
  // a lost server is a passing trouble, which the client asks about again; everything else is the request's own fault
  return code.startsWith('08') || code.startsWith('57') || code.startsWith('53') ? 503 : 400
}
