import { shieldOutline } from 'ionicons/icons'
import { useEffect } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { PlatformScreen, PlatformState } from '../../kit/index.ts'

const SHOWN_MS = 250

/** Where somebody lands who comes back from a sign-in by a link: the screen that waits for it knows the rest. */
export function OAuthCallbackScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  useEffect(() => {
    const timer = setTimeout(() => (router.canGoBack() ? router.back() : router.replace('/')), SHOWN_MS)
    return () => clearTimeout(timer)
  }, [router])

  return (
    <PlatformScreen>
      <PlatformState
        loading
        icon={shieldOutline}
        title={t('aiPlatform.states.loading')}
        description={t('aiPlatform.connections.oauthHint')}
      />
    </PlatformScreen>
  )
}
