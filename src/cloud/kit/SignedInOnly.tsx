import { Fragment, type ReactNode } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { CloudButton } from './CloudButton.tsx'
import css from './CloudPage.module.css'
import { CloudText } from './CloudText.tsx'

/**
 * Around whatever asks the service as soon as it is there: nothing of it runs while nobody is signed in, and it begins
 * anew for somebody else.
 */
export function SignedInOnly({ children }: { children: ReactNode }) {
  const { user } = useAuth()
  const router = useRouter()
  if (user) return <Fragment key={user.id}>{children}</Fragment>
  return (
    <div className={css.page}>
      <div className={css.signIn}>
        <CloudText>Войдите в Talvek, чтобы продолжить.</CloudText>
        <CloudButton title="Войти" onPress={() => router.replace('/')} />
      </div>
    </div>
  )
}
