import css from './ChatWallpaper.module.css'

/** Fills its parent, behind everything; `desktopTint` gives the light one its gradient. */
export function ChatWallpaper({
  dark = false,
  desktopTint = false,
}: {
  dark?: boolean
  desktopTint?: boolean
}) {
  const ground = dark ? css.dark : desktopTint ? css.tinted : css.light
  return <div className={ground} aria-hidden />
}
