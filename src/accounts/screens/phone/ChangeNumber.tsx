/*
 * A button that lets the given phone sign-in start over with another number, disabled while that
 * sign-in is busy.
 */
import { useStore } from 'zustand'

import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable } from '../../../ui/index.ts'
import type { PhoneSignIn } from '../../phone/phoneSignIn.ts'
import css from './PhoneAuthPanel.module.css'

export function ChangeNumber({ signIn }: { signIn: PhoneSignIn }) {
  const { t } = useTranslation()
  // Selecting one field spares a render when other parts of the store change.
  const isBusy = useStore(signIn.store, (state) => state.isBusy)
  return (
    <HapticPressable className={css.change} disabled={isBusy} onPress={() => void signIn.changeNumber()}>
      {t('phoneAuth.change')}
    </HapticPressable>
  )
}
