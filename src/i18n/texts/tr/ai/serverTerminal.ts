import { serverTerminal as english } from '../../en/ai/serverTerminal.ts'
import type { AiTexts } from '../../measure.ts'

export const serverTerminal: AiTexts['serverTerminal'] = {
  ...english, // what follows is all that is translated yet
  title: 'Sunucular ve SSH',
  headerHint: 'Güvenli uzak komutlar',
  add: 'Sunucu ekle',
  connections: 'Kayıtlı sunucular',
  command: 'Komut',
  execute: 'Komutu çalıştır',
  delete: 'Sil',
}
