/*
 * French labels for saved servers and remote commands, laid over the English set.
 */
import { serverTerminal as english } from '../../en/ai/serverTerminal.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * Moving the spread below the French entries would let English overwrite them.
 */
export const serverTerminal: AiTexts['serverTerminal'] = {
  ...english, // what follows is all that is translated yet
  title: 'Serveurs et SSH',
  headerHint: 'Commandes distantes sécurisées',
  add: 'Ajouter un serveur',
  connections: 'Serveurs enregistrés',
  command: 'Commande',
  execute: 'Exécuter',
  delete: 'Supprimer',
}
