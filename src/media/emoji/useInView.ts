import { useEffect, useState, type RefObject } from 'react'

/** What rushes by is not seen. */
const REST_MS = 150

// One observer for all emoji on the page. Rows that the browser doesn't draw are out of view for it, too.
const watched = new Map<Element, (inView: boolean) => void>()
let observer: IntersectionObserver | undefined

/** True once an element has come to rest in view, until it leaves. */
export function useInView(element: RefObject<Element | null>): boolean {
  const [isSeen, setSeen] = useState(false)
  useEffect(() => {
    const target = element.current!
    let resting: ReturnType<typeof setTimeout> | undefined
    watched.set(target, (inView) => {
      clearTimeout(resting)
      if (inView) resting = setTimeout(setSeen, REST_MS, true)
      else setSeen(false)
    })
    observer ??= new IntersectionObserver((entries) => {
      for (const { target, isIntersecting } of entries) watched.get(target)?.(isIntersecting)
    })
    observer.observe(target)
    return () => {
      clearTimeout(resting)
      watched.delete(target)
      observer?.unobserve(target)
    }
  }, [element])
  return isSeen
}
