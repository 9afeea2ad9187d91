/**
 * Russian texts for loading, for failed loading and for an unavailable agent.
 */
export const states = {
  loading: 'Загрузка',
  error: 'Не удалось загрузить данные',
  errorHint: 'Проверьте соединение и повторите попытку.',
  unavailable: 'Агент недоступен',
  unavailableHint: 'Возможно, автор приостановил или удалил его.',
}
