/** What the remote browser is doing while a person is asked to help. */
export const browserRuntime = {
  runtimeDetaching: 'Preparing the browser for manual control…',
  runtimeAwaiting: 'Open the protected browser step',
  runtimeManual: 'Complete the Cloudflare check and select Done',
  runtimeTryAgain: 'The check is still active. Complete it and select Done again.',
  runtimeDisconnected: 'The remote browser connection was interrupted. Open it again.',
  runtimeValidating: 'Checking the result…',
}
