import { useState } from 'react'
import { errorText } from '../../../ui/errorText.ts'
import { useAppAlert } from '../../../ui/index.ts'

export type MemberChange = ReturnType<typeof useMemberChange>

/** One member is changed at a time; whatever else could change one waits, and a failure is told. */
export function useMemberChange() {
  const { showAlert } = useAppAlert()
  const [busyId, setBusyId] = useState<string>()

  async function run(memberId: string, work: () => Promise<void>, failure: string) {
    if (busyId) return
    setBusyId(memberId)
    try {
      await work()
    } catch (error) {
      showAlert(failure, errorText(error, 'Проверьте соединение'))
    }
    setBusyId(undefined)
  }
  return { busyId, run }
}
