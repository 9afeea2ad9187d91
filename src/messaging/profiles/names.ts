// How people are found and which name of theirs is shown: the same on every screen.
import type { Profile } from '../types.ts'

/** For one letter up to four; ь and ъ have no sound of their own. */
const LATIN: Record<string, string> = {
  а: 'a', б: 'b', в: 'v', г: 'g', ґ: 'g', д: 'd', е: 'e', є: 'ye', ё: 'yo', ж: 'zh', з: 'z', и: 'i', і: 'i',
  ї: 'yi', й: 'y', к: 'k', л: 'l', м: 'm', н: 'n', о: 'o', п: 'p', р: 'r', с: 's', т: 't', у: 'u', ф: 'f',
  х: 'kh', ц: 'ts', ч: 'ch', ш: 'sh', щ: 'shch', ы: 'y', э: 'e', ю: 'yu', я: 'ya', ь: '', ъ: '',
} // prettier-ignore

/** For comparing what was typed. A lower-case "İ" leaves a dot behind that would part İlker from "ilker". */
export const withoutCapitals = (text: string) => text.toLowerCase().replaceAll('i\u0307', 'i')

/** A name as it sounds in Latin letters, so that either alphabet finds the other. */
export function peopleSearchKey(text: string): string {
  return Array.from(withoutCapitals(text), (letter) => LATIN[letter] ?? letter).join('')
}

export function matchesPeopleSearch({ handle, displayName }: Profile, query: string): boolean {
  const typed = withoutCapitals(query.trim())
  const needle = typed.replace(/^@/, '')
  if (needle.length < 2 || needle.length > 80) return false
  if (handle.toLowerCase().startsWith(needle)) return true
  if (typed.startsWith('@')) return false
  return (
    withoutCapitals(displayName).startsWith(needle) ||
    peopleSearchKey(displayName).startsWith(peopleSearchKey(needle))
  )
}

type Named = Pick<Profile, 'id' | 'handle'>

/** Made by the service for people who chose no name: it says nothing to anybody. */
const isAutomatic = ({ id, handle }: Named) => handle === `u_${id.replaceAll('-', '').slice(0, 22)}`

export function publicProfileHandle(profile: Named | null | undefined): string {
  return profile?.handle && !isAutomatic(profile) ? `@${profile.handle}` : ''
}

type OwnProfile = Named & { phone?: string | null }

export function hasAutomaticPhoneHandle(user: OwnProfile | null | undefined): boolean {
  return !!user?.phone && isAutomatic(user)
}

/** What one is shown as one's own name to pass on. */
export function ownProfileIdentifier(user: OwnProfile | null | undefined): string {
  if (user?.phone && isAutomatic(user)) return user.phone
  return user?.handle ? `@${user.handle}` : ''
}
