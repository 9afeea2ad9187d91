import { serverTerminal as english } from '../../en/ai/serverTerminal.ts'
import type { AiTexts } from '../../measure.ts'

export const serverTerminal: AiTexts['serverTerminal'] = {
  ...english, // what follows is all that is translated yet
  title: 'Server e SSH',
  headerHint: 'Comandi remoti sicuri',
  add: 'Aggiungi server',
  connections: 'Server salvati',
  command: 'Comando',
  execute: 'Esegui comando',
  delete: 'Elimina',
}
