/**
 * Russian names for the filters that narrow the chat list.
 */
export const chatFilters = {
  all: 'Все',
  people: 'Люди',
  groups: 'Группы',
  projects: 'Проекты',
  ai: 'AI-комнаты',
  agents: 'AI-агенты',
  marketplace: 'Маркетплейс',
}
