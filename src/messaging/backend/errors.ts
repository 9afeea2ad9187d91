// What an error of the service means to its caller. Codes decide; words only where no code came along, since
// a refusal may well say in a sentence that something "does not exist".

type ServiceError = { code?: string; message?: string }

function read(error: unknown): Required<ServiceError> {
  const { code = '', message = '' } = (error ?? {}) as ServiceError
  return { code, message: message.toLowerCase() }
}

export function isMissingFunction(error: unknown): boolean {
  const { code, message } = read(error)
  if (code) return code === 'PGRST202' || code === '42883'
  return message.includes('could not find the function') || message.includes('does not exist')
}

export function isMissingTable(error: unknown): boolean {
  const { code, message } = read(error)
  if (code) return code === 'PGRST205' || code === '42P01'
  return (
    (message.includes('relation') && message.includes('does not exist')) ||
    (message.includes('table') && message.includes('not found'))
  )
}

export function isRefused(error: unknown): boolean {
  const { code, message } = read(error)
  return code ? code === '42501' : message.includes('row-level security policy')
}
