/*
 * Draws its children until one of them throws while rendering, then an error message with a way
 * back in their place. Leaving resets the flag, and the children are drawn anew.
 */
import { Component, type ReactNode } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { Button } from '../../ui/index.ts'
import { useRouter } from './Navigation.tsx'
import css from './ScreenBoundary.module.css'

type Props = { children: ReactNode }

/** One broken screen must not take the whole window with it. */
export class ScreenBoundary extends Component<Props, { broken: boolean }> {
  override state = { broken: false }

  static getDerivedStateFromError = () => ({ broken: true })

  override render() {
    return this.state.broken ? (
      <Broken onLeave={() => this.setState({ broken: false })} />
    ) : (
      this.props.children
    )
  }
}

function Broken({ onLeave }: { onLeave: () => void }) {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    <div className={css.broken} role="alert">
      <p>{t('common.error')}</p>
      <Button
        look="muted"
        onPress={() => {
          // The boundary may outlive this step: from a first screen `/settings`, going back puts
          // `/chats` into the same stack entry, and a flag left set would hide that too.
          router.back()
          onLeave()
        }}
      >
        {t('common.back')}
      </Button>
    </div>
  )
}
