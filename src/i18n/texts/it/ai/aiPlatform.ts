import { aiPlatform as english } from '../../en/ai/aiPlatform/index.ts'
import type { AiTexts } from '../../measure.ts'

// What stands here is all that is translated yet.
export const aiPlatform: AiTexts['aiPlatform'] = {
  ...english,
  chat: { ...english.chat, steps: 'Passaggi', tool: 'Strumento' },
  connections: {
    ...english.connections,
    oauthTitle: 'Autorizza nella finestra del browser protetta',
    oauthHint:
      'Premi “Collega” qui sotto: il servizio si aprirà in una finestra del browser protetta. Conferma lì l’accesso e tornerai automaticamente a Talvek.',
    oauthGithubSteps:
      '1. Accedi a GitHub.\n2. Installa la Talvek GitHub App.\n3. Seleziona solo i repository che servono a questo progetto.\n4. Conferma l’accesso e torna a Talvek.',
    oauthSupabaseSteps:
      '1. Accedi a Supabase.\n2. Scegli l’organizzazione e il progetto.\n3. Consenti solo la lettura dei dati di staging.\n4. Conferma l’accesso e torna a Talvek.',
    authorize: 'Collega',
    errors: {
      ...english.connections.errors,
      oauthNotConfigured:
        'Prima di collegare il servizio, configuralo nel tuo account GitHub o Supabase: installa l’app e scegli il progetto o il repository. Poi torna a Talvek e premi di nuovo “Collega”. Non serve inserire chiavi segrete nell’app.',
      oauthCancelled: 'Connessione annullata. Tocca “Collega” per riprovare.',
      oauthFailed:
        'Il servizio non ha confermato la connessione. Completa la configurazione nel browser e riprova.',
    },
  },
}
