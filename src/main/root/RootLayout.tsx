import type { ComponentProps, ReactNode } from 'react'
import { AuthProvider, useAuth } from '../../accounts/index.ts'
import { AiProvider, type LoadAi } from '../../ai/AiProvider.tsx'
import { CallProvider, type Calls, type LoadCallHistories } from '../../calls/index.ts'
import { type Cloud, CloudProvider } from '../../cloud/index.ts'
import { MessengerProvider } from '../../messaging/index.ts'
import {
  AI_PLATFORM_ENABLED,
  Navigation,
  type AppRouter,
  type RouteTable,
} from '../../page/navigation/index.ts'
import { PreferencesProvider, type Preferences } from '../../page/preferences/index.ts'
import { AppAlertProvider, Tooltips } from '../../ui/index.ts'
import { later } from '../../ui/later.tsx'
import { BrandSplash } from './BrandSplash.tsx'
import { RootStack } from './RootStack.tsx'
import {
  CallPermissionSetup,
  CloudNavigation,
  DesktopUpdateActivity,
  DevicePresenceWatcher,
  PhoneLoginWatcher,
  ProfilePasswordPrompt,
  type DeviceMarks,
} from './watchers/index.ts'

const CallOverlay = later(async () => (await import('../../calls/overlay/CallOverlay.tsx')).CallOverlay)

type Props = {
  preferences: Preferences
  router: AppRouter
  table: RouteTable
  /** What is signed in, and through what. Without it nobody is. */
  services?: Services | undefined
}

export type Services = {
  accounts: ComponentProps<typeof AuthProvider>['accounts']
  messenger: ComponentProps<typeof MessengerProvider>['messenger']
  /** Null without a service: then nobody can call. */
  calls: Calls | null
  callHistories: LoadCallHistories | null
  /** Null without a service: then there are no bots and channels. */
  cloud: Cloud | null
  /** Null while the AI platform is switched off. */
  ai: LoadAi | null
  device: DeviceMarks
  hasPendingOutbox: () => Promise<boolean>
  /** Told once there is something to see: what the first picture can do without may begin. */
  drawn: () => void
}

/** What surrounds every screen, in the order in which one builds on the other. */
export function RootLayout({ preferences, router, table, services }: Props) {
  return (
    <PreferencesProvider preferences={preferences}>
      <Tooltips />
      <AppAlertProvider>
        <Navigation router={router} table={table}>
          <AuthProvider accounts={services?.accounts}>
            <BotsAndChannels cloud={services?.cloud}>
              <Messaging messenger={services?.messenger}>
                <Calling calls={services?.calls} histories={services?.callHistories}>
                  {services && <DesktopUpdateActivity hasPendingOutbox={services.hasPendingOutbox} />}
                  {services && <DevicePresenceWatcher device={services.device} />}
                  <CallPermissionSetup />
                  <ProfilePasswordPrompt />
                  <PhoneLoginWatcher />
                  <CloudNavigation />
                  <AiPlatform load={services?.ai ?? null}>
                    <RootStack table={table} />
                  </AiPlatform>
                  <CallsOnScreen />
                  <BrandSplash drawn={services?.drawn} />
                </Calling>
              </Messaging>
            </BotsAndChannels>
          </AuthProvider>
        </Navigation>
      </AppAlertProvider>
    </PreferencesProvider>
  )
}

/** Follows whoever is signed in, as everything below does. */
function BotsAndChannels({ cloud, children }: { cloud: Cloud | null | undefined; children: ReactNode }) {
  return (
    <CloudProvider cloud={cloud} userId={useAuth().user?.id ?? null}>
      {children}
    </CloudProvider>
  )
}

/** Nothing of it is in a build that has it switched off. */
const AiPlatform = ({ load, children }: { load: LoadAi | null; children: ReactNode }) =>
  AI_PLATFORM_ENABLED ? <AiProvider load={load}>{children}</AiProvider> : children

type MessagingProps = { messenger: Services['messenger'] | undefined; children: ReactNode }

/** Follows whoever is signed in. */
function Messaging({ messenger, children }: MessagingProps) {
  const userId = useAuth().user?.id ?? null
  return (
    <MessengerProvider messenger={messenger} userId={userId}>
      {children}
    </MessengerProvider>
  )
}

/** At the door nobody is called, and its code would weigh as much as the chats. */
const CallsOnScreen = () => useAuth().user && <CallOverlay />

type CallingProps = {
  calls: Services['calls'] | undefined
  histories: Services['callHistories'] | undefined
  children: ReactNode
}

function Calling({ calls, histories, children }: CallingProps) {
  const userId = useAuth().user?.id ?? null
  return (
    <CallProvider calls={calls ?? undefined} histories={histories} userId={userId}>
      {children}
    </CallProvider>
  )
}
