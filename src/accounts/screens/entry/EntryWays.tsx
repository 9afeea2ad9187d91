/*
 * Puts two tabs above the ways in and shows the phone panel or the login card beneath them. The
 * tabs are built once per redraw and either handed to `EntryCard` or drawn here, so they sit
 * inside the card in both cases.
 */
import { useState } from 'react'

import { useTranslation, type TextKey } from '../../../i18n/index.ts'
import { HapticPressable, moveWithArrows } from '../../../ui/index.ts'
import { useAccounts } from '../../AuthProvider.tsx'
import { PhoneAuthPanel } from '../phone/PhoneAuthPanel.tsx'
import { EntryCard } from './EntryCard.tsx'
import css from './EntryWays.module.css'

type Way = 'phone' | 'login'
const ways: [Way, TextKey][] = [
  ['phone', 'phoneAuth.tab'],
  ['login', 'profileRecovery.loginTab'],
]

/** The door of a build that signs in by phone, too. */
export function EntryWays() {
  const { t } = useTranslation()
  const accounts = useAccounts()
  // Read once, on mount: an unfinished login opens the login tab, and later changes in the store
  // do not move the visitor.
  const [way, setWay] = useState<Way>(() => (accounts.store.getState().unfinishedLogin ? 'login' : 'phone'))
  /** A press on the tab leads back from a registration to signing in. */
  const [visit, setVisit] = useState(0)

  function go(next: Way) {
    // Pressing the tab that is already open changes `visit` alone, say from 0 to 1. As the card's
    // key, that remounts `EntryCard` with a new form.
    setWay(next)
    setVisit(visit + 1)
  }

  const tabs = (
    <div className={css.tabs} role="tablist" onKeyDown={moveWithArrows}>
      {ways.map(([each, name]) => (
        <HapticPressable key={each} role="tab" aria-selected={each === way} onPress={() => go(each)}>
          {t(name)}
        </HapticPressable>
      ))}
    </div>
  )
  if (way === 'login') return <EntryCard key={visit} tabs={tabs} />
  return (
    <div className={css.card}>
      {tabs}
      <h2>{t('phoneAuth.title')}</h2>
      <PhoneAuthPanel />
    </div>
  )
}
