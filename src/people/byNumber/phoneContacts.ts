import { createStore } from 'zustand/vanilla'
import type { PhoneAuth, PhoneContactMatch, PhoneContactsAnswer } from '../../accounts/index.ts'
import { i18n } from '../../i18n/index.ts'
import { chained } from '../../lib/work/chained.ts'
import type { AppState } from '../../service/surroundings.ts'
import { errorText } from '../../ui/errorText.ts'
import { getPhoneContactNames, syncPhoneContacts } from './addressBook.ts'

const LOAD_EVERY_MS = 60_000

type PhoneContactsState = {
  /** Each by the name that its owner knows. */
  matches: (PhoneContactMatch & { name: string })[]
  /** Whether those who have one's number may find one by it. */
  discoverable: boolean
  isBusy: boolean
  error?: string | undefined
}

/** Who of those whose numbers a person has is here, too. */
export function createPhoneContacts({
  phone,
  userId,
  appState,
}: {
  phone: Pick<PhoneAuth, 'getContacts'>
  userId: string
  appState: Pick<AppState, 'isActive' | 'observe'>
}) {
  const store = createStore<PhoneContactsState>(() => ({ matches: [], discoverable: false, isBusy: false }))
  const { getState, setState: set } = store
  /** Rises with each change: a look that began before one has seen what was. */
  let changes = 0

  async function named({ matches, discoverable }: PhoneContactsAnswer) {
    const names = await getPhoneContactNames(matches.map((match) => match.phone)).catch(() => new Map())
    const nameOf = (match: PhoneContactMatch) => names.get(match.phone) || match.display_name || match.phone
    return { discoverable, matches: matches.map((match) => ({ ...match, name: nameOf(match) })) }
  }

  async function load() {
    if (!appState.isActive()) return
    const before = changes
    const answer = await named(await phone.getContacts(userId))
    if (before === changes) set(answer)
  }

  async function change(ask: () => Promise<PhoneContactsAnswer>) {
    if (getState().isBusy) return
    changes++
    set({ isBusy: true, error: undefined })
    try {
      set(await named(await ask()))
    } catch (error) {
      set({ error: errorText(error, i18n.t('phoneAuth.errors.unavailable')) })
    }
    changes++
    set({ isBusy: false })
  }

  return {
    store,
    /** Keeps up as long as somebody looks. Gives the function that ends it. */
    follow() {
      let stop = chained(LOAD_EVERY_MS, load)
      const unobserve = appState.observe((news) => {
        if (news !== 'active' && news !== 'online') return
        stop()
        stop = chained(LOAD_EVERY_MS, load)
      })
      return () => {
        unobserve()
        stop()
      }
    },
    setDiscoverable: (discoverable: boolean) => change(() => phone.getContacts(userId, { discoverable })),
    sync: () => change(syncPhoneContacts),
    remove: () => change(() => phone.getContacts(userId, { phones: [] })),
  }
}

export type PhoneContacts = ReturnType<typeof createPhoneContacts>
