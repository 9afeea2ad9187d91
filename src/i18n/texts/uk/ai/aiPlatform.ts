import { aiPlatform as english } from '../../en/ai/aiPlatform/index.ts'
import type { AiTexts } from '../../measure.ts'

// What stands here is all that is translated yet.
export const aiPlatform: AiTexts['aiPlatform'] = {
  ...english,
  room: {
    ...english.room,
    peopleCount_one: '{{count}} людина',
    peopleCount_few: '{{count}} людини',
    peopleCount_many: '{{count}} людей',
    peopleCount_other: '{{count}} людини',
  },
  projects: {
    ...english.projects,
    roomCount_one: '{{count}} кімната',
    roomCount_few: '{{count}} кімнати',
    roomCount_many: '{{count}} кімнат',
    roomCount_other: '{{count}} кімнати',
    linkCount_one: '{{count}} підключення',
    linkCount_few: '{{count}} підключення',
    linkCount_many: '{{count}} підключень',
    linkCount_other: '{{count}} підключення',
  },
  chat: { ...english.chat, steps: 'Кроки', tool: 'Інструмент' },
  connections: {
    ...english.connections,
    oauthTitle: 'Авторизуйте доступ у захищеному вікні браузера',
    oauthHint:
      'Натисніть «Підключити» нижче — сервіс відкриється в захищеному вікні браузера. Підтвердьте там доступ, і ви автоматично повернетеся до Talvek.',
    oauthGithubSteps:
      '1. Увійдіть у GitHub.\n2. Установіть Talvek GitHub App.\n3. Виберіть лише репозиторії, потрібні цьому проєкту.\n4. Підтвердьте доступ і поверніться до Talvek.',
    oauthSupabaseSteps:
      '1. Увійдіть у Supabase.\n2. Виберіть організацію та проєкт.\n3. Дозвольте лише читання staging-даних.\n4. Підтвердьте доступ і поверніться до Talvek.',
    authorize: 'Підключити',
    errors: {
      ...english.connections.errors,
      oauthNotConfigured:
        'Перш ніж підключати сервіс, налаштуйте його у своєму акаунті GitHub або Supabase: установіть застосунок і виберіть проєкт чи репозиторій. Потім поверніться до Talvek і знову натисніть «Підключити». Вводити секрети в застосунку не потрібно.',
      oauthCancelled: 'Підключення скасовано. Натисніть «Підключити», щоб повторити.',
      oauthFailed: 'Сервіс не підтвердив підключення. Завершіть налаштування в браузері та повторіть спробу.',
    },
  },
}
