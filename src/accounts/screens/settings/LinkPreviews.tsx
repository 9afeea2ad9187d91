import { usePreferences } from '../../../page/preferences/index.ts'
import { AppSwitch, linkPreviewCopy } from '../../../ui/index.ts'
import css from './Card.module.css'

export function LinkPreviews() {
  const { language, linkPreviews, setLinkPreviews } = usePreferences()
  const { setting, hint } = linkPreviewCopy(language)
  return (
    <section className={`${css.card} ${css.row}`}>
      <div className={css.text}>
        <h3>{setting}</h3>
        <p>{hint}</p>
      </div>
      <AppSwitch
        value={linkPreviews}
        accessibilityLabel={setting}
        onValueChange={(on) => void setLinkPreviews(on).catch(() => {})}
      />
    </section>
  )
}
