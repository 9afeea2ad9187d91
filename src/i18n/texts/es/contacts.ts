/*
 * Spanish wording for finding people; the 2 in minChars is plain text and must follow the real
 * search minimum.
 */
import type { Texts } from '../measure.ts'

export const contacts: Texts['contacts'] = {
  title: 'Encuentra a los tuyos',
  yourId: 'TU IDENTIFICADOR',
  ready: 'listo',
  openDirect: 'Toca para abrir un chat privado',
  addGroup: 'Añadir al grupo',
  notFound: 'No se ha encontrado al usuario',
  minChars: 'Escribe al menos 2 caracteres',
}
