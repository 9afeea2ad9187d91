/**
 * Russian status lines for typing, recording and last seen; placeholders keep their names.
 */
export const chatPresence = {
  typing: 'печатает…',
  voice: 'записывает голосовое…',
  video: 'записывает видео…',
  today: 'был(а) сегодня в {{time}}',
  yesterday: 'был(а) вчера в {{time}}',
  date: 'был(а) {{date}} в {{time}}',
}
