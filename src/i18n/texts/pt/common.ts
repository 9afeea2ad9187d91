/*
 * Portuguese words for general use, such as button labels, plus a general and a disk-full error.
 */
import type { Texts } from '../measure.ts'

export const common: Texts['common'] = {
  cancel: 'Cancelar',
  close: 'Fechar',
  save: 'Guardar',
  back: 'Voltar',
  you: 'Você',
  participant: 'Membro',
  protected: 'protegido',
  error: 'Algo correu mal',
  diskFailed: 'Não foi possível gravar no disco. Verifique se há espaço livre.',
}
