/*
 * Polish wording for going to an original message, with separate texts for an unavailable message
 * and a failed load.
 */
import type { Texts } from '../measure.ts'

export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Oryginalna wiadomość',
  openOriginal: 'Przejdź do oryginalnej wiadomości',
  unavailable: 'Ta wiadomość została usunięta lub nie jest już dostępna.',
  loadError: 'Nie udało się wczytać wiadomości. Sprawdź połączenie z internetem i spróbuj ponownie.',
}
