import css from './Icon.module.css'

/** An icon as `ionicons/icons` gives it: `import { createOutline } from 'ionicons/icons'`. */
export type IconDrawing = string

type Props = { icon: IconDrawing; size?: number; label?: string; className?: string }

const insides = new Map<IconDrawing, string>()

function inside(icon: IconDrawing): string {
  let found = insides.get(icon)
  if (found === undefined) {
    const start = icon.indexOf('>') + 1
    found = icon.slice(start, icon.lastIndexOf('</svg>'))
    // A few say it once for all their lines, on the element that is ours here.
    if (icon.slice(0, start).includes('ionicon-fill-none'))
      found = `<g class="ionicon-fill-none">${found}</g>`
    insides.set(icon, found)
  }
  return found
}

/** Without a label the icon is decoration, and a screen reader passes over it. */
export function Icon({ icon, size = 20, label, className }: Props) {
  return (
    <svg
      viewBox="0 0 512 512"
      width={size}
      height={size}
      className={className ? `${css.icon} ${className}` : css.icon}
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={label ? undefined : true}
      dangerouslySetInnerHTML={{ __html: inside(icon) }}
    />
  )
}
