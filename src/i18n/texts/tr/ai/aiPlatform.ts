import { aiPlatform as english } from '../../en/ai/aiPlatform/index.ts'
import type { AiTexts } from '../../measure.ts'

// What stands here is all that is translated yet.
export const aiPlatform: AiTexts['aiPlatform'] = {
  ...english,
  chat: { ...english.chat, steps: 'Adımlar', tool: 'Araç' },
  connections: {
    ...english.connections,
    oauthTitle: 'Korumalı tarayıcı penceresinde yetkilendirin',
    oauthHint:
      'Aşağıdaki “Bağlan” düğmesine dokunun; hizmet korumalı bir tarayıcı penceresinde açılır. Erişimi orada onaylayın, ardından otomatik olarak Talvek’e dönersiniz.',
    oauthGithubSteps:
      '1. GitHub’da oturum açın.\n2. Talvek GitHub App’i yükleyin.\n3. Yalnızca bu projenin ihtiyaç duyduğu depoları seçin.\n4. Erişimi onaylayıp Talvek’e dönün.',
    oauthSupabaseSteps:
      '1. Supabase’de oturum açın.\n2. Kuruluşu ve projeyi seçin.\n3. Yalnızca staging verilerinin okunmasına izin verin.\n4. Erişimi onaylayıp Talvek’e dönün.',
    authorize: 'Bağlan',
    errors: {
      ...english.connections.errors,
      oauthNotConfigured:
        'Bağlanmadan önce hizmeti kendi GitHub veya Supabase hesabınızda ayarlayın: uygulamayı yükleyin ve projeyi ya da depoyu seçin. Ardından Talvek’e dönüp yeniden “Bağlan” düğmesine dokunun. Uygulamaya gizli anahtar girmeniz gerekmez.',
      oauthCancelled: 'Bağlantı iptal edildi. Tekrar denemek için “Bağlan” düğmesine dokunun.',
      oauthFailed: 'Hizmet bağlantıyı onaylamadı. Tarayıcıdaki kurulumu tamamlayıp tekrar deneyin.',
    },
  },
}
