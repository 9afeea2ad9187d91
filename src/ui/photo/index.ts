export { PhotoButton } from './PhotoButton.tsx'
export { pickAvatarImage } from './pickAvatarImage.ts'
