type DeviceRow = { id?: unknown; user_id?: unknown; public_key?: unknown; signed_out_at?: unknown }
type DeviceChange = {
  eventType: 'INSERT' | 'UPDATE' | 'DELETE'
  new: DeviceRow
  old: DeviceRow
}

const fingerprintOf = ({ user_id, public_key, signed_out_at }: DeviceRow) =>
  typeof public_key === 'string' ? JSON.stringify([user_id, public_key, signed_out_at ?? null]) : undefined

/** Tells which changes of `devices` mean that somebody may lack keys now: a new device, or a new public key. */
export function createDeviceKeyRepairGate(): (change: DeviceChange) => boolean {
  const seen = new Map<string, string>()
  return (change) => {
    const id = change.new?.id ?? change.old?.id
    if (typeof id !== 'string') return false
    if (change.eventType === 'DELETE') {
      seen.delete(id)
      return false
    }
    const fingerprint = fingerprintOf(change.new)
    if (!fingerprint) return false
    const previous = seen.get(id) ?? fingerprintOf(change.old ?? {})
    seen.set(id, fingerprint)
    return !change.new.signed_out_at && fingerprint !== previous
  }
}
