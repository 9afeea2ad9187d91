/*
 * Portuguese texts for the main sections and the call list.
 */
import type { Texts } from '../measure.ts'

/**
 * An empty list and a failed load have separate texts, so an error doesn't read as "no calls".
 */
export const navigation: Texts['navigation'] = {
  contacts: 'Contactos',
  calls: 'Chamadas',
  settings: 'Definições',
  empty: 'Ainda não há chamadas',
  emptyHint: 'As chamadas recebidas, efetuadas e perdidas aparecerão aqui.',
  loadError: 'Não foi possível carregar as chamadas. Verifique a ligação.',
  retry: 'Tentar novamente',
  more: 'Mostrar mais',
  openChat: 'Abrir conversa',
  callError: 'Não foi possível iniciar a chamada',
}
