import { Spinner } from '../../../ui/index.ts'
import { ReadAgainRow } from '../controls/ReadAgainRow.tsx'
import css from './StillReading.module.css'

/** Stands in for a list on a screen that has more to show. `again`: another try, once the last one failed. */
export const ListStillReading = ({ again }: { again: (() => void) | undefined }) =>
  again ? (
    <ReadAgainRow onPress={again} />
  ) : (
    <div className={css.ring}>
      <Spinner />
    </div>
  )
