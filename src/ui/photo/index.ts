export { PhotoButton } from './PhotoButton.tsx'
export { pickAvatarImage, pickSquarePhoto } from './pickAvatarImage.ts'
