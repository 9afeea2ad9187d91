/** The sign without the word. */
export const Mark = ({ className }: { className?: string | undefined }) => (
  <svg viewBox="0 0 24 24" className={className} role="img" aria-label="Talvek">
    <path d="M4 1H7A8 8 0 0 1 15 9V20A3 3 0 0 1 9 20V9A2 2 0 0 0 7 7H4A3 3 0 0 1 4 1Z" />
    <path d="M13.84 1H20A3 3 0 0 1 20 7H17.04A.3 .3 0 0 1 16.75 6.77A10 10 0 0 0 13.64 1.52A.3 .3 0 0 1 13.84 1Z" />
  </svg>
)
