import { Icon, type IconDrawing } from '../../ui/index.ts'
import css from './Notice.module.css'

type Props = { icon: IconDrawing; title: string; text: string }

/** Says in a line or two what keeps a chat safe. */
export const Notice = ({ icon, title, text }: Props) => (
  <section className={css.notice}>
    <span className={css.tile}>
      <Icon icon={icon} />
    </span>
    <div>
      <h2>{title}</h2>
      <p>{text}</p>
    </div>
  </section>
)
