/**
 * Russian title and subtitle for a room's shared automation scenario.
 */
export const automation = {
  title: 'Автоматизация',
  subtitle: 'Общий сценарий комнаты',
}
