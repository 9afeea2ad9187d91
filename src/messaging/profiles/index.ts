export { createAvatars, type Avatars } from './avatars.ts'
export {
  hasAutomaticPhoneHandle,
  matchesPeopleSearch,
  ownProfileIdentifier,
  peopleSearchKey,
  publicProfileHandle,
  withoutCapitals,
} from './names.ts'
