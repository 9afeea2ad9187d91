/** Minutes and seconds. What has begun counts as a second: a short message isn't an empty one. */
export function voiceTime(seconds: number): string {
  const whole = seconds > 0 ? Math.max(1, Math.round(seconds)) : 0
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}
