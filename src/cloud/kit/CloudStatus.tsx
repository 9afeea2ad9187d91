import css from './CloudStatus.module.css'
import { CloudText } from './CloudText.tsx'

/** What came of the last press, in sight wherever on the page the button was. */
export const CloudStatus = ({ error, notice = '' }: { error: string; notice?: string }) =>
  (error || notice) && (
    <div className={css.status}>
      {error && <CloudText error>{error}</CloudText>}
      {notice && <p role="status">{notice}</p>}
    </div>
  )
