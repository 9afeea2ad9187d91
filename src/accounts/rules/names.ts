const LONGEST_NAME = 80

/** Letters without a shape make a name that nobody sees. */
const VISIBLE = /[^\s\p{Default_Ignorable_Code_Point}\u2800]/u

/** Refuses control and invisible characters: with them, one name could look like another. */
function normalizeDisplayName(text: string): string {
  const name = text.normalize('NFC').trim().replace(/\s+/g, ' ')
  if (!VISIBLE.test(name) || Array.from(name).length > LONGEST_NAME || /[\p{Cc}\p{Cf}]/u.test(name))
    throw new Error('invalid_name')
  return name
}

export function profileNameParts(first: string, last = '') {
  const firstName = normalizeDisplayName(first)
  const lastName = last.trim() ? normalizeDisplayName(last) : ''
  return { firstName, lastName, displayName: normalizeDisplayName(`${firstName} ${lastName}`) }
}
