/*
 * Joins phone onboarding with the contacts panel, which is passed in as a ready element.
 */
import { PhoneOnboardingScreen } from '../src/accounts/screens/phone/PhoneOnboardingScreen.tsx'
import { PhoneContactsPanel } from '../src/people/byNumber/PhoneContactsPanel.tsx'

export default function PhoneOnboarding() {
  return <PhoneOnboardingScreen contacts={<PhoneContactsPanel />} />
}
