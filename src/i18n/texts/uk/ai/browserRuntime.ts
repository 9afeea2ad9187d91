/**
 * Ukrainian texts for handing the remote browser to a person and checking the result. Two of them
 * name the «Готово» button.
 */
export const browserRuntime = {
  runtimeDetaching: 'Готуємо браузер до ручного керування…',
  runtimeAwaiting: 'Відкрийте захищений етап у браузері',
  runtimeManual: 'Завершіть перевірку Cloudflare і натисніть «Готово»',
  runtimeTryAgain: 'Перевірку ще не завершено. Пройдіть її та знову натисніть «Готово».',
  runtimeDisconnected: 'Зв’язок із віддаленим браузером перервано. Відкрийте його знову.',
  runtimeValidating: 'Перевіряємо результат…',
}
