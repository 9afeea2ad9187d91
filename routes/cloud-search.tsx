export { CloudSearchScreen as default } from '../src/cloud/landing/CloudSearchScreen.tsx'
