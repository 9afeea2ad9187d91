/**
 * Russian labels for what an AI model can do or offers.
 */
export const modelCapabilities = {
  reasoning: 'Рассуждения',
  vision: 'Изображения',
  tools: 'Инструменты',
  code: 'Код',
  content: 'Контент',
  analytics: 'Аналитика',
  economy: 'Экономия',
  video: 'Видео',
  audio: 'Встроенный звук',
}
