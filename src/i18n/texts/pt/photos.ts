/*
 * Portuguese texts for choosing, changing and removing profile and group photos.
 */
import type { Texts } from '../measure.ts'

/**
 * The 6 MB limit is written out in tooLarge, not filled in. The last text covers partial success:
 * the group exists even though its photo failed.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Foto do perfil',
  groupTitle: 'Foto do grupo',
  choose: 'Escolher foto',
  change: 'Alterar foto',
  remove: 'Remover foto',
  tooLarge: 'A foto é demasiado grande. Escolha um ficheiro até 6 MB',
  readFailed: 'Não foi possível ler a foto',
  saveFailed: 'Não foi possível guardar a foto',
  removeFailed: 'Não foi possível remover a foto',
  noGroupPermission: 'Só o proprietário ou um administrador pode alterar a foto do grupo',
  uploadFailedTitle: 'Foto não guardada',
  groupCreatedWithoutPhoto:
    'O grupo foi criado, mas não foi possível carregar a foto. Pode adicioná-la mais tarde nas informações do grupo.',
}
