export { OAuthCallbackScreen as default } from '../../src/ai/projects/connections/OAuthCallbackScreen.tsx'
