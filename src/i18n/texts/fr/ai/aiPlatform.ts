import { aiPlatform as english } from '../../en/ai/aiPlatform/index.ts'
import type { AiTexts } from '../../measure.ts'

// What stands here is all that is translated yet.
export const aiPlatform: AiTexts['aiPlatform'] = {
  ...english,
  chat: { ...english.chat, steps: 'Étapes', tool: 'Outil' },
  connections: {
    ...english.connections,
    oauthTitle: 'Autorisez dans la fenêtre de navigateur protégée',
    oauthHint:
      'Appuyez sur « Connecter » ci-dessous : le service s’ouvrira dans une fenêtre de navigateur protégée. Confirmez-y l’accès et vous reviendrez automatiquement à Talvek.',
    oauthGithubSteps:
      '1. Connectez-vous à GitHub.\n2. Installez la Talvek GitHub App.\n3. Sélectionnez uniquement les dépôts dont ce projet a besoin.\n4. Confirmez l’accès et revenez à Talvek.',
    oauthSupabaseSteps:
      '1. Connectez-vous à Supabase.\n2. Choisissez l’organisation et le projet.\n3. N’autorisez que la lecture des données de staging.\n4. Confirmez l’accès et revenez à Talvek.',
    authorize: 'Connecter',
    errors: {
      ...english.connections.errors,
      oauthNotConfigured:
        'Avant de connecter le service, configurez-le dans votre compte GitHub ou Supabase : installez l’application et choisissez le projet ou le dépôt. Revenez ensuite à Talvek et appuyez de nouveau sur « Connecter ». Aucune clé secrète n’est à saisir dans l’application.',
      oauthCancelled: 'Connexion annulée. Appuyez sur « Connecter » pour réessayer.',
      oauthFailed:
        'Le service n’a pas confirmé la connexion. Terminez la configuration dans le navigateur, puis réessayez.',
    },
  },
}
