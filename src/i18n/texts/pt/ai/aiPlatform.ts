import { aiPlatform as english } from '../../en/ai/aiPlatform/index.ts'
import type { AiTexts } from '../../measure.ts'

// What stands here is all that is translated yet.
export const aiPlatform: AiTexts['aiPlatform'] = {
  ...english,
  chat: { ...english.chat, steps: 'Passos', tool: 'Ferramenta' },
  connections: {
    ...english.connections,
    oauthTitle: 'Autorize na janela segura do navegador',
    oauthHint:
      'Toque em «Ligar» abaixo: o serviço abrirá numa janela segura do navegador. Confirme aí o acesso e voltará automaticamente ao Talvek.',
    oauthGithubSteps:
      '1. Inicie sessão no GitHub.\n2. Instale a Talvek GitHub App.\n3. Selecione apenas os repositórios de que este projeto precisa.\n4. Confirme o acesso e volte ao Talvek.',
    oauthSupabaseSteps:
      '1. Inicie sessão no Supabase.\n2. Escolha a organização e o projeto.\n3. Permita apenas a leitura dos dados de staging.\n4. Confirme o acesso e volte ao Talvek.',
    authorize: 'Ligar',
    errors: {
      ...english.connections.errors,
      oauthNotConfigured:
        'Antes de ligar o serviço, configure-o na sua conta GitHub ou Supabase: instale a aplicação e escolha o projeto ou o repositório. Depois volte ao Talvek e toque novamente em «Ligar». Não é preciso introduzir chaves secretas na aplicação.',
      oauthCancelled: 'Ligação cancelada. Toque em «Ligar» para tentar novamente.',
      oauthFailed:
        'O serviço não confirmou a ligação. Conclua a configuração no navegador e tente novamente.',
    },
  },
}
