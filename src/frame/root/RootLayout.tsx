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

type Props = {
  preferences: Preferences
  router: AppRouter
  table: RouteTable
  accounts?: ComponentProps<typeof AuthProvider>['accounts']
  messenger?: ComponentProps<typeof MessengerProvider>['messenger']
}

/** What surrounds every screen, in the order in which one builds on the other. */
export function RootLayout({ preferences, router, table, accounts, messenger }: Props) {
  return (
    <PreferencesProvider preferences={preferences}>
      <AppAlertProvider>
        <Navigation router={router}>
          <AuthProvider accounts={accounts}>
            <CloudProvider>
              <MessengerProvider messenger={messenger}>
                <CallProvider>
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
