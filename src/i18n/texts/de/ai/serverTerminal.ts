/*
 * Gives the server terminal's German wording laid over the English.
 */
import { serverTerminal as english } from '../../en/ai/serverTerminal.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * The spread comes first so that the German entries replace their English namesakes.
 */
export const serverTerminal: AiTexts['serverTerminal'] = {
  ...english, // what follows is all that is translated yet
  title: 'Server und SSH',
  headerHint: 'Sichere Remote-Befehle',
  add: 'Server hinzufügen',
  connections: 'Gespeicherte Server',
  command: 'Befehl',
  execute: 'Befehl ausführen',
  delete: 'Löschen',
}
