import { useState } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { DesktopWindowTitlebar } from '../../page/layout/DesktopWindowTitlebar.tsx'
import { Redirect, ScreenStack, usePath, type RouteTable } from '../../page/navigation/index.ts'
import { isPrivate, redirectFrom } from './redirects.ts'
import css from './RootStack.module.css'

const withoutTitlebar = (path: string) =>
  path === '/' || path === '/profile-onboarding' || path.startsWith('/oauth')

export function RootStack({ table }: { table: RouteTable }) {
  const { user, loading, configured } = useAuth()
  const path = usePath()

  // After a sign-out no way back leads into the chats. Without a service there is nobody to sign in, only the demo.
  const isOut = configured && !loading && !user
  const redirect = isOut && isPrivate(path) ? '/' : redirectFrom(path, user)
  const isAtDoor = !loading && !user
  const [wasAtDoor, setWasAtDoor] = useState(isAtDoor)
  if (isAtDoor && !wasAtDoor) setWasAtDoor(true)
  // Whoever has just come in is led on by the door itself: without any screen the window would be empty meanwhile.
  if (redirect && !(wasAtDoor && user && path === '/')) return <Redirect to={redirect} />

  return (
    <div className={css.ground}>
      {user && !withoutTitlebar(path) && <DesktopWindowTitlebar />}
      <main className={css.screens}>
        <ScreenStack table={table} />
      </main>
    </div>
  )
}
