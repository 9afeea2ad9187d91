/**
 * Russian descriptions of AI models, keyed by model id. The ids are identifiers and stay
 * untranslated. Those with a dash or a dot, such as 'gen4.5', must be quoted because they are not
 * valid bare property names; gen4_turbo is.
 */
export const modelCatalog = {
  'gpt-latest': { description: 'Рассуждения, инструменты и работа с разными форматами' },
  'claude-latest': { description: 'Большой контекст и работа с контентом' },
  'gemini-latest': { description: 'Анализ и данные разных форматов' },
  gemini_omni_flash: { description: 'Генерация видео со встроенным синхронным звуком через Runway' },
  'kling3.0_pro': { description: 'Качественная генерация видео со звуком и речью через Runway' },
  'MiniMax-H3': { description: 'Генерация видео из текста и изображения через MiniMax' },
  'gen4.5': { description: 'Генерация видео из текста и изображений через Runway' },
  gen4_turbo: { description: 'Быстрая генерация видео со звуком через Runway' },
  'deepseek-latest': { description: 'Эффективные рассуждения и программирование' },
  'mistral-large': { description: 'Быстрые многоязычные задачи' },
}
