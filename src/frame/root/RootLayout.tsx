/*
 * Nests the providers that the whole interface depends on and puts the stack of screens at their
 * centre. The watchers and the splash are mounted beside the stack, not in it, so they keep
 * running whichever screen is on top. Accounts and messenger come in through `services` and are
 * passed on to their providers, while preferences, router and route table are always required.
 */
import type { ComponentProps } from 'react'
import { AuthProvider } from '../../accounts/index.ts'
import { CallProvider } from '../../calls/index.ts'
import { CloudProvider } from '../../cloud/index.ts'
import { MessengerProvider } from '../../messaging/index.ts'
import { Navigation, type AppRouter, type RouteTable } from '../navigation/index.ts'
import { PreferencesProvider, type Preferences } from '../preferences/index.ts'
import { AppAlertProvider } from '../ui/index.ts'
import { BrandSplash } from './BrandSplash.tsx'
import { RootStack } from './RootStack.tsx'
import {
  CloudNavigation,
  DesktopUpdateActivity,
  DevicePresenceWatcher,
  ProfilePasswordPrompt,
  type DeviceMarks,
} from './watchers/index.ts'

type Props = {
  preferences: Preferences
  router: AppRouter
  table: RouteTable
  /** What is signed in, and through what. Without it nobody is. */
  services?: Services | undefined
}

/**
 * The first two types are read from the providers' own props, so a change there shows up wherever
 * the services are put together.
 */
export type Services = {
  accounts: ComponentProps<typeof AuthProvider>['accounts']
  messenger: ComponentProps<typeof MessengerProvider>['messenger']
  device: DeviceMarks
  hasPendingOutbox: () => Promise<boolean>
}

/** What surrounds every screen, in the order in which one builds on the other. */
export function RootLayout({ preferences, router, table, services }: Props) {
  // `DevicePresenceWatcher` uses the account and the router, and `BrandSplash` the preferences,
  // account and messenger state, so both must stay inside those providers. Without `services` the
  // two watchers that need its data aren't mounted, but the screens still are.
  return (
    <PreferencesProvider preferences={preferences}>
      <AppAlertProvider>
        <Navigation router={router}>
          <AuthProvider accounts={services?.accounts}>
            <CloudProvider>
              <MessengerProvider messenger={services?.messenger}>
                <CallProvider>
                  {services && <DesktopUpdateActivity hasPendingOutbox={services.hasPendingOutbox} />}
                  {services && <DevicePresenceWatcher device={services.device} />}
                  <ProfilePasswordPrompt />
                  <CloudNavigation />
                  <RootStack table={table} />
                  <BrandSplash />
                </CallProvider>
              </MessengerProvider>
            </CloudProvider>
          </AuthProvider>
        </Navigation>
      </AppAlertProvider>
    </PreferencesProvider>
  )
}
