/*
 * Polish wording for the main sections and the call list, including what shows when it is empty or
 * fails to load.
 */
import type { Texts } from '../measure.ts'

export const navigation: Texts['navigation'] = {
  contacts: 'Kontakty',
  calls: 'Połączenia',
  settings: 'Ustawienia',
  empty: 'Nie ma jeszcze połączeń',
  emptyHint: 'Tutaj pojawią się połączenia przychodzące, wychodzące i nieodebrane.',
  loadError: 'Nie udało się wczytać połączeń. Sprawdź połączenie z internetem.',
  retry: 'Spróbuj ponownie',
  more: 'Pokaż więcej',
  openChat: 'Otwórz czat',
  callError: 'Nie udało się zadzwonić',
}
