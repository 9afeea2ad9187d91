import { aiPlatform as english } from '../../en/ai/aiPlatform/index.ts'
import type { AiTexts } from '../../measure.ts'

// What stands here is all that is translated yet.
export const aiPlatform: AiTexts['aiPlatform'] = {
  ...english,
  room: {
    ...english.room,
    peopleCount_one: '{{count}} osoba',
    peopleCount_few: '{{count}} osoby',
    peopleCount_many: '{{count}} osób',
    peopleCount_other: '{{count}} osoby',
  },
  projects: {
    ...english.projects,
    roomCount_one: '{{count}} pokój',
    roomCount_few: '{{count}} pokoje',
    roomCount_many: '{{count}} pokoi',
    roomCount_other: '{{count}} pokoju',
    linkCount_one: '{{count}} połączenie',
    linkCount_few: '{{count}} połączenia',
    linkCount_many: '{{count}} połączeń',
    linkCount_other: '{{count}} połączenia',
  },
  chat: { ...english.chat, steps: 'Kroki', tool: 'Narzędzie' },
  connections: {
    ...english.connections,
    oauthTitle: 'Autoryzuj w chronionym oknie przeglądarki',
    oauthHint:
      'Naciśnij „Połącz” poniżej, a usługa otworzy się w chronionym oknie przeglądarki. Potwierdź tam dostęp, a potem automatycznie wrócisz do Talvek.',
    oauthGithubSteps:
      '1. Zaloguj się do GitHub.\n2. Zainstaluj Talvek GitHub App.\n3. Wybierz tylko repozytoria potrzebne w tym projekcie.\n4. Potwierdź dostęp i wróć do Talvek.',
    oauthSupabaseSteps:
      '1. Zaloguj się do Supabase.\n2. Wybierz organizację i projekt.\n3. Zezwól tylko na odczyt danych ze środowiska staging.\n4. Potwierdź dostęp i wróć do Talvek.',
    authorize: 'Połącz',
    errors: {
      ...english.connections.errors,
      oauthNotConfigured:
        'Zanim połączysz usługę, skonfiguruj ją na swoim koncie GitHub lub Supabase: zainstaluj aplikację i wybierz projekt lub repozytorium. Potem wróć do Talvek i ponownie naciśnij „Połącz”. W aplikacji nie trzeba podawać tajnych kluczy.',
      oauthCancelled: 'Połączenie anulowane. Naciśnij „Połącz”, aby spróbować ponownie.',
      oauthFailed:
        'Usługa nie potwierdziła połączenia. Dokończ konfigurację w przeglądarce i spróbuj ponownie.',
    },
  },
}
