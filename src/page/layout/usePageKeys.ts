import { useEffect, useRef, type KeyboardEvent } from 'react'
import { useRouter } from '../navigation/index.ts'

/** For the element that scrolls a page: keys reach it at once, and Escape leads back, to the screen below or as told. */
export function usePageKeys(goBack?: () => void) {
  const router = useRouter()
  const page = useRef<HTMLDivElement>(null)
  const isNew = useRef(true)

  // They scroll it, and a screen reader says where one is.
  useEffect(() => {
    if (isNew.current && !page.current!.contains(document.activeElement)) page.current!.focus()
    isNew.current = false
  }, [])

  function onKeyDown({ key, nativeEvent }: KeyboardEvent) {
    if (key !== 'Escape' || nativeEvent.isComposing || nativeEvent.defaultPrevented) return
    const fields = page.current!.querySelectorAll<HTMLInputElement>('input:not([data-proposed]), textarea')
    const hasText = [...fields].some(({ value }) => value)
    if (!hasText) (goBack ?? router.back)() // a slip of the finger throws nothing away
  }

  return { ref: page, role: 'region', tabIndex: -1, onKeyDown }
}
