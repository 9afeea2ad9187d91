/*
 * Searches the directory as the person types and lists the finds as buttons leading to their
 * pages. The text lives in `query`, `useSearch` turns it into results or an error, and the two
 * helpers at the end give each entry its label and address. The note that nothing was found needs
 * an empty result without an error; before there are results it stays away.
 */
import { useState } from 'react'
import type { CloudDirectoryEntry } from '../../../supabase/functions/_cloud/contract.ts'
import { useTranslation } from '../../i18n/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { useSearch } from '../client/useSearch.ts'
import { useCloudClient } from '../CloudProvider.tsx'
import { CloudButton, CloudInput, CloudPage, CloudText } from '../kit/index.ts'

export const CloudSearchScreen = () => (
  <CloudPage title="Боты и каналы">
    <Search />
  </CloudPage>
)

function Search() {
  const { t } = useTranslation()
  const { call } = useCloudClient()
  const router = useRouter()
  const [query, setQuery] = useState('')
  const { results, error } = useSearch(query, (query) => call('search', { query }))

  return (
    <>
      <CloudInput
        autoFocus
        label="Имя для поиска или название"
        value={query}
        onChangeText={setQuery}
        autoCapitalize="none"
        spellCheck={false}
      />
      {error && <CloudText error>{error}</CloudText>}
      {results?.map((entry) => (
        <CloudButton
          key={entry.id}
          secondary
          title={`${entry.name} · ${labelOf(entry)} · @${entry.username}`}
          onPress={() => router.push(routeOf(entry))}
        />
      ))}
      {!results?.length && results && !error && <CloudText quiet>{t('chats.emptySearch')}</CloudText>}
    </>
  )
}

/**
 * `official` is checked first, so an official bot is labelled as a service, not as a bot.
 */
const labelOf = ({ official, kind }: CloudDirectoryEntry) =>
  official ? 'Официальный сервис' : kind === 'bot' ? 'Бот' : 'Канал'

/**
 * A bot named `tea` leads to `/b/tea`, a channel of that name to `/c/tea`.
 */
const routeOf = ({ kind, username }: CloudDirectoryEntry) =>
  kind === 'service' ? '/bots' : `/${kind === 'bot' ? 'b' : 'c'}/${username}`
