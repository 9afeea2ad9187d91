export {
  isNewLoginValid,
  isValidProfileHandle,
  loginVariants,
  normalizeProfileHandle,
  phoneNumber,
} from './logins.ts'
export { profileNameParts } from './names.ts'
export { LONGEST_PASSWORD, passwordShortage, validateProfilePassword } from './passwords.ts'
