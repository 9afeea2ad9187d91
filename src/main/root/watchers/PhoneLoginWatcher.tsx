import { useAccounts, useAuth } from '../../../accounts/index.ts'
import { later } from '../../../ui/later.tsx'

const PhoneLoginApproval = later(
  async () => (await import('../../../accounts/screens/phone/PhoneLoginApproval.tsx')).PhoneLoginApproval,
)

/** Somebody may ask for this profile with its phone number from another device, whatever this build offers itself. */
export function PhoneLoginWatcher() {
  const { phone } = useAccounts()
  const userId = useAuth().user?.id
  return phone && userId && <PhoneLoginApproval key={userId} userId={userId} />
}
