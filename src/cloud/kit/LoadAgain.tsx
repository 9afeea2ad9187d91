import { CloudButton } from './CloudButton.tsx'
import css from './LoadAgain.module.css'

/** Stands in for what is on its way, or could not be had. A wait too short to notice shows nothing. */
export const LoadAgain = ({ failed, onPress }: { failed: boolean; onPress: () => unknown }) => (
  <div className={css.place}>
    <CloudButton title="Повторить загрузку" busy={!failed} onPress={() => void onPress()} />
  </div>
)
