/*
 * Spanish labels for saved servers and remote commands, laid over the English set.
 */
import { serverTerminal as english } from '../../en/ai/serverTerminal.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * Order matters: with the English spread first, the entries after it win.
 */
export const serverTerminal: AiTexts['serverTerminal'] = {
  ...english, // what follows is all that is translated yet
  title: 'Servidores y SSH',
  headerHint: 'Comandos remotos seguros',
  add: 'Añadir servidor',
  connections: 'Servidores guardados',
  command: 'Comando',
  execute: 'Ejecutar comando',
  delete: 'Eliminar',
}
