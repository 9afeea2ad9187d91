import { serverTerminal as english } from '../../en/ai/serverTerminal.ts'
import type { AiTexts } from '../../measure.ts'

export const serverTerminal: AiTexts['serverTerminal'] = {
  ...english, // what follows is all that is translated yet
  title: 'Serwery i SSH',
  headerHint: 'Bezpieczne polecenia zdalne',
  add: 'Dodaj serwer',
  connections: 'Zapisane serwery',
  command: 'Polecenie',
  execute: 'Uruchom',
  delete: 'Usuń',
}
