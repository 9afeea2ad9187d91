/*
 * Puts the settings sections together in one column and owns the password dialog that two of them
 * can open. DataProtection and LeaveButtons receive the same opener, and the dialog hangs beside
 * the column with its visibility driven by one flag. The remaining sections fetch what they need
 * themselves and get no props.
 */
import { useState } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { AI_PLATFORM_ENABLED } from '../../../page/navigation/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import { AiWorkspace } from './AiWorkspace.tsx'
import { Appearance } from './Appearance.tsx'
import { DataAndMemory } from './memory/DataAndMemory.tsx'
import { DataProtection } from './DataProtection.tsx'
import { DeviceAndSignIn } from './DeviceAndSignIn.tsx'
import { LeaveButtons } from './LeaveButtons.tsx'
import { LinkPreviews } from './LinkPreviews.tsx'
import { PasswordDialog } from './PasswordDialog.tsx'
import { ProfileCard } from './ProfileCard.tsx'
import { RecoveryNotice } from './RecoveryNotice.tsx'
import css from './SettingsTabScreen.module.css'

/** Whose pictures the stickers are, when a build shows them. */
const ARTWORK_HOST = import.meta.env.VITE_TALVEK_ARTWORK_HOST

/** The signed-in person's own page: a tab, and a pane beside the chats of a wide window. */
export function SettingsTabScreen() {
  const { t } = useTranslation()
  const { configured } = useAuth()
  // Kept here because the sections that open the dialog are siblings. The dialog stays mounted and
  // only its visible prop changes, so the state held in PasswordDialog itself outlives a closing.
  const [isChoosingPassword, setIsChoosingPassword] = useState(false)
  const openPassword = () => setIsChoosingPassword(true)

  // Three parts are conditional: the AI section depends on a build flag, the local mode note
  // appears when accounts are not configured, and the sticker credit needs a host name.
  return (
    <div className={css.screen}>
      <div className={css.column}>
        <header>
          <h1>{t('settings.title')}</h1>
          <p>{t('settings.hint')}</p>
        </header>
        <ProfileCard />
        <DataAndMemory />
        <LinkPreviews />
        {AI_PLATFORM_ENABLED && <AiWorkspace />}
        <Appearance />
        <DataProtection onPassword={openPassword} />
        <DeviceAndSignIn />
        <RecoveryNotice />
        {!configured && <p className={css.local}>{t('settings.localMode')}</p>}
        <LeaveButtons onPassword={openPassword} />
        <footer>
          <p>Talvek · {t('settings.closedBuild')}</p>
          {ARTWORK_HOST && <p>Stickers by {ARTWORK_HOST}</p>}
        </footer>
      </div>
      <PasswordDialog visible={isChoosingPassword} onClose={() => setIsChoosingPassword(false)} />
    </div>
  )
}
