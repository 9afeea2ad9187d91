import { lazy, Suspense } from 'react'
import { useAccounts, useAuth } from '../../../accounts/index.ts'
import { afterFirstPicture } from '../../../lib/work/firstPicture.ts'

const PhoneLoginApproval = lazy(async () => {
  await afterFirstPicture()
  return {
    default: (await import('../../../accounts/screens/phone/PhoneLoginApproval.tsx')).PhoneLoginApproval,
  }
})

/** Somebody may ask for this profile with its phone number from another device, whatever this build offers itself. */
export function PhoneLoginWatcher() {
  const { phone } = useAccounts()
  const userId = useAuth().user?.id
  if (!phone || !userId) return null
  return (
    <Suspense>
      <PhoneLoginApproval key={userId} userId={userId} />
    </Suspense>
  )
}
