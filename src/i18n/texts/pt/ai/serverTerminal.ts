/*
 * Portuguese texts for managing servers and running commands on them over SSH.
 */
import { serverTerminal as english } from '../../en/ai/serverTerminal.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * The English spread comes first, so the keys below it win.
 */
export const serverTerminal: AiTexts['serverTerminal'] = {
  ...english, // what follows is all that is translated yet
  title: 'Servidores e SSH',
  headerHint: 'Comandos remotos seguros',
  add: 'Adicionar servidor',
  connections: 'Servidores guardados',
  command: 'Comando',
  execute: 'Executar',
  delete: 'Eliminar',
}
