import type { Texts } from '../index.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Utwórz',
  menuSubtitle: 'Wybierz rodzaj rozmowy',
  createGroup: 'Utwórz grupę',
  createGroupHint: 'Zwykła chroniona grupa',
}
