/** What the remote browser is doing while a person is asked to help. */
export const browserRuntime = {
  runtimeDetaching: 'Подготавливаем браузер для ручного управления…',
  runtimeAwaiting: 'Откройте защищённый этап в браузере',
  runtimeManual: 'Завершите проверку Cloudflare и нажмите «Готово»',
  runtimeTryAgain: 'Проверка ещё не завершена. Пройдите её и снова нажмите «Готово».',
  runtimeDisconnected: 'Связь с удалённым браузером прервана. Откройте его снова.',
  runtimeValidating: 'Проверяем результат…',
}
