import { aiPlatform as english } from '../../en/ai/aiPlatform/index.ts'
import type { AiTexts } from '../../measure.ts'

// What stands here is all that is translated yet.
export const aiPlatform: AiTexts['aiPlatform'] = {
  ...english,
  chat: { ...english.chat, steps: 'Pasos', tool: 'Herramienta' },
  connections: {
    ...english.connections,
    oauthTitle: 'Autoriza en la ventana del navegador protegida',
    oauthHint:
      'Pulsa «Conectar» más abajo: el servicio se abrirá en una ventana del navegador protegida. Confirma allí el acceso y volverás automáticamente a Talvek.',
    oauthGithubSteps:
      '1. Inicia sesión en GitHub.\n2. Instala la Talvek GitHub App.\n3. Selecciona solo los repositorios que necesita este proyecto.\n4. Confirma el acceso y vuelve a Talvek.',
    oauthSupabaseSteps:
      '1. Inicia sesión en Supabase.\n2. Elige la organización y el proyecto.\n3. Permite solo la lectura de los datos de staging.\n4. Confirma el acceso y vuelve a Talvek.',
    authorize: 'Conectar',
    errors: {
      ...english.connections.errors,
      oauthNotConfigured:
        'Antes de conectar el servicio, configúralo en tu cuenta de GitHub o Supabase: instala la aplicación y elige el proyecto o el repositorio. Después vuelve a Talvek y pulsa de nuevo «Conectar». No hace falta introducir claves secretas en la aplicación.',
      oauthCancelled: 'Conexión cancelada. Pulsa «Conectar» para intentarlo de nuevo.',
      oauthFailed:
        'El servicio no confirmó la conexión. Completa la configuración en el navegador y vuelve a intentarlo.',
    },
  },
}
