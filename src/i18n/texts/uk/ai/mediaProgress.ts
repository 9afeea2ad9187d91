/*
 * Ukrainian progress lines for video generation.
 */
import type { AiTexts } from '../../measure.ts'

/**
 * The accepted text already says "in seconds", so {{durations}} needs no unit of its own.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'Очікую результат генерації.',
  delivering: 'Зберігаю відео в чаті.',
  retrying: 'Перевіряю стан раніше запущеного відео. Повторна генерація не запускається.',
  accepted:
    'Завдання прийнято: {{model}}. Відео: {{count}}; тривалість у секундах: {{durations}}. Результат ще не готовий — очікую завершення.',
}
