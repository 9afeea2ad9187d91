/** Stands in for a screen that is yet to be built: a page in the theme's colours. */
export default function EmptyScreen() {
  return null
}
