export { AVATAR_MAX_BYTES, createAvatars, type Avatars, type AvatarUpload } from './avatars.ts'
export {
  hasAutomaticPhoneHandle,
  matchesPeopleSearch,
  ownProfileIdentifier,
  peopleSearchKey,
  publicProfileHandle,
  withoutCapitals,
} from './names.ts'
