import { chevronBack } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { IconButton } from '../../ui/index.ts'
import css from './EmptyScreen.module.css'
import { useRouter } from './Navigation.tsx'

/** Stands in for a screen that is yet to be built: nothing but the way back, for those whom a link brought here. */
export default function EmptyScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    <IconButton
      autoFocus
      icon={chevronBack}
      label={t('common.back')}
      className={css.back}
      onPress={router.back}
    />
  )
}

/** The same among the tabs, which are a way out themselves. */
export const EmptyTab = () => null
