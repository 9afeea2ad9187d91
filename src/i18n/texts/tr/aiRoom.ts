/*
 * Turkish labels for the create menu and its group entry.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Oluştur',
  menuSubtitle: 'Bir sohbet türü seçin',
  createGroup: 'Grup oluştur',
  createGroupHint: 'Normal, korumalı bir grup',
}
