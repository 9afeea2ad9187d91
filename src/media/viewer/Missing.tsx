import { Spinner } from '../../ui/index.ts'
import css from './Missing.module.css'

/** In the place of a file that is on its way here, or didn't come. */
export const Missing = ({ failed, label, retry }: { failed: boolean; label: string; retry: () => void }) =>
  failed ? (
    <button type="button" className={css.retry} onClick={retry}>
      {label}
    </button>
  ) : (
    <span className={css.coming}>
      <Spinner />
    </span>
  )

/** In the place of a file that is here and can't be shown. */
export const Broken = ({ label }: { label: string }) => <p className={css.words}>{label}</p>
