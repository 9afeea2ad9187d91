export { ProfileOnboardingScreen as default } from '../src/accounts/screens/ProfileOnboardingScreen.tsx'
