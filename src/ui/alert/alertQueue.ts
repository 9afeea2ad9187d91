export type AlertTone = 'success' | 'warning' | 'danger' | 'info'

export type AlertButton = {
  text?: string
  style?: 'cancel' | 'destructive'
  onPress?: () => void
}

export type AlertOptions = {
  /** Such an alert waits behind others instead of being dropped; a later one with the same key takes its place. */
  queueKey?: string
  tone?: AlertTone
  /** Whether the Escape key leaves it. */
  dismissible?: boolean
}

export type QueuedAlert = {
  title: string
  message?: string | undefined
  buttons?: AlertButton[] | undefined
  options?: AlertOptions | undefined
}

/** The first alert is on screen. One without a key shows at once, in place of any other without a key. */
export function enqueueAlert(queue: readonly QueuedAlert[], alert: QueuedAlert): readonly QueuedAlert[] {
  const key = alert.options?.queueKey
  if (!key) return [alert, ...queue.filter((waiting) => waiting.options?.queueKey)]
  const place = queue.findIndex((waiting) => waiting.options?.queueKey === key)
  return place < 0 ? [...queue, alert] : queue.with(place, alert)
}

export function isDismissible({ buttons, options }: QueuedAlert): boolean {
  return options?.dismissible ?? (!buttons?.length || buttons.some((button) => button.style === 'cancel'))
}
