/** Shows a page in the system's browser, and ends when the person is back in the window. */
export const visitOutside = (url: string) =>
  new Promise<void>((resolve) => {
    window.open(url, '_blank', 'noreferrer')
    window.addEventListener('focus', () => resolve(), { once: true })
  })
