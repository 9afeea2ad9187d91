/*
 * Shows the profile's other computers and lets each be signed out after a confirmation. The rows,
 * and the id of the one that is leaving, come from the store that the screen's polling fills. A
 * press opens an alert, and its destructive button hands the row's device to `linking.signOut`,
 * which changes the same store and so redraws the list.
 */
import { desktopOutline, logOutOutline } from 'ionicons/icons'
import { useStore } from 'zustand'

import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon, Spinner, useAppAlert } from '../../../ui/index.ts'
import { useAccounts } from '../../AuthProvider.tsx'
import type { LinkedDevice } from '../../devices/index.ts'
import css from './ComputerList.module.css'
import { deviceLastSeenLabel } from './lastSeen.ts'
import type { Linking } from './linking.ts'

/** The other computers on which the profile is signed in; each can be signed out from here. */
export function ComputerList({ linking }: { linking: Linking }) {
  const { t } = useTranslation()
  const { devices } = useAccounts()
  const { showAlert } = useAppAlert()
  // One sign-out runs at a time: while `leavingId` is set, the buttons of all rows are off, and
  // only the row with that id shows the spinner.
  const { computers, leavingId } = useStore(linking.store)
  if (!computers.length || !devices) return null

  function ask(computer: LinkedDevice) {
    showAlert(
      t('deviceLink.signOutDeviceTitle'),
      t('deviceLink.signOutDeviceConfirm', { name: t('deviceLink.computerName') }),
      [
        { text: t('common.cancel'), style: 'cancel' },
        {
          text: t('deviceLink.signOutDeviceAction'),
          style: 'destructive',
          // `signOut` catches a failed request itself and puts the text into the store's `error`,
          // so its promise can be dropped here.
          onPress: () => void linking.signOut(computer),
        },
      ],
    )
  }

  return (
    <section className={css.card}>
      <header>
        <h2>{t('deviceLink.linkedDevicesTitle')}</h2>
        <p>{t('deviceLink.linkedDevicesHint')}</p>
      </header>
      <ul>
        {computers.map((computer) => {
          // Computed anew on each redraw: an age of 89 s still reads as active, 90 s as 2 minutes.
          // A time that does not parse gives undefined, and the line is left out.
          const seen = deviceLastSeenLabel(computer.lastSeenAt, devices.now())
          return (
            <li key={computer.id} className={css.row}>
              <span className={css.tile}>
                <Icon icon={desktopOutline} size={18} />
              </span>
              <div className={css.text}>
                <h3>{t('deviceLink.computerName')}</h3>
                {seen && <p>{t('deviceLink.lastSeen', { value: seen })}</p>}
              </div>
              <HapticPressable className={css.out} disabled={!!leavingId} onPress={() => ask(computer)}>
                {leavingId === computer.id ? <Spinner /> : <Icon icon={logOutOutline} size={18} />}
                {t('deviceLink.signOutDeviceAction')}
              </HapticPressable>
            </li>
          )
        })}
      </ul>
    </section>
  )
}
