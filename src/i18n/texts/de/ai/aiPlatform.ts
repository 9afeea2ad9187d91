import { aiPlatform as english } from '../../en/ai/aiPlatform/index.ts'
import type { AiTexts } from '../../measure.ts'

// What stands here is all that is translated yet.
export const aiPlatform: AiTexts['aiPlatform'] = {
  ...english,
  chat: { ...english.chat, steps: 'Schritte', tool: 'Werkzeug' },
  connections: {
    ...english.connections,
    oauthTitle: 'Im geschützten Browserfenster autorisieren',
    oauthHint:
      'Unten auf „Verbinden“ klicken: Der Dienst öffnet sich in einem geschützten Browserfenster. Dort den Zugriff bestätigen, danach geht es von selbst in Talvek weiter.',
    oauthGithubSteps:
      '1. Bei GitHub anmelden.\n2. Die Talvek GitHub App installieren.\n3. Nur die Repositorys auswählen, die dieses Projekt braucht.\n4. Den Zugriff bestätigen und zu Talvek zurückkehren.',
    oauthSupabaseSteps:
      '1. Bei Supabase anmelden.\n2. Organisation und Projekt auswählen.\n3. Nur das Lesen der Staging-Daten erlauben.\n4. Den Zugriff bestätigen und zu Talvek zurückkehren.',
    authorize: 'Verbinden',
    errors: {
      ...english.connections.errors,
      oauthNotConfigured:
        'Der Dienst muss zuerst im eigenen GitHub- oder Supabase-Konto eingerichtet werden: App installieren und Projekt oder Repository auswählen. Dann zu Talvek zurückkehren und erneut auf „Verbinden“ klicken. Geheime Schlüssel müssen in der App nicht eingegeben werden.',
      oauthCancelled:
        'Die Verbindung wurde abgebrochen. Klicken Sie auf „Verbinden“, um es erneut zu versuchen.',
      oauthFailed:
        'Der Dienst hat die Verbindung nicht bestätigt. Schließen Sie die Einrichtung im Browser ab und versuchen Sie es erneut.',
    },
  },
}
