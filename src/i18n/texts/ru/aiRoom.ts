/**
 * Russian labels for the create menu and its group entry.
 */
export const aiRoom = {
  menuTitle: 'Создать',
  menuSubtitle: 'Выберите формат нового общения',
  createGroup: 'Создать группу',
  createGroupHint: 'Обычная защищённая группа с участниками',
}
