import { useEffect, useRef, useState, type ComponentProps, type SyntheticEvent } from 'react'

type Props = Pick<ComponentProps<'img'>, 'className' | 'onLoad' | 'onError'> & { src: string }

/** When a chat opens, the pictures in view come first. The others follow before anybody has scrolled to them. */
const OTHERS_MS = 400

const behind = { position: 'absolute', opacity: 0 } as const

/**
 * A picture gets another address when it is sent and kept here. The first one stays until the other can be drawn, so
 * that nothing goes blank.
 */
export function SteadyImage({ src, onLoad, ...rest }: Props) {
  const [shown, setShown] = useState(src)
  const element = useRef<HTMLImageElement>(null)
  useEffect(() => {
    const others = setTimeout(() => element.current?.setAttribute('loading', 'eager'), OTHERS_MS)
    return () => clearTimeout(others)
  }, [])
  const image = { ...rest, alt: '', decoding: 'async', draggable: false } as const
  const show = () => setShown(src)
  const arrive = (event: SyntheticEvent<HTMLImageElement>) => {
    onLoad?.(event)
    void event.currentTarget.decode().then(show, show)
  }
  return (
    <>
      <img key={shown} ref={element} loading="lazy" {...image} src={shown} onLoad={onLoad} />
      {/* The very element that takes the first one's place: nothing is loaded twice. */}
      {src !== shown && <img key={src} {...image} src={src} style={behind} onLoad={arrive} />}
    </>
  )
}
