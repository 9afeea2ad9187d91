/*
 * Edits what an agent may do, by a preset or action by action, and saves the result. Presets and
 * matrix write to the same permissions object, and only that object is sent to the platform. Each
 * edit puts a new object in its place, so comparing it with the last one saved tells whether the
 * button says saved.
 */
import { shieldCheckmarkOutline, warningOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { AgentPermissions, Autonomy } from '../../data/index.ts'
import {
  ChoiceCards,
  NoteCard,
  PlatformContent,
  PlatformFooter,
  PrimaryButton,
  SectionTitle,
  useAlerts,
} from '../../kit/index.ts'
import css from './PermissionsForm.module.css'
import { PermissionMatrix } from './PermissionMatrix.tsx'
import {
  ACTION_PERMISSION_KEYS,
  AUTONOMY_PRESETS,
  autonomyPresetPermissions,
  presetOf,
  withUsualActions,
} from './presets.ts'

export function PermissionsForm({ agentId, stored }: { agentId: string; stored: AgentPermissions }) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { tellFailure } = useAlerts()
  // Actions without a stored value are filled in, so each row of the matrix has a mode to show.
  // The stored value is read only at mount.
  const [permissions, setPermissions] = useState(() => withUsualActions(stored))
  // Worked out once from the filled permissions. Edits in the matrix don't change it: the card
  // shows the preset last chosen, not a match with the current rows.
  const [preset, setPreset] = useState(() => presetOf(permissions))
  const [isOpen, setIsOpen] = useState(false)
  // The very object that was last saved, compared by identity and not by content. Undefined until
  // the first save, so the button starts with its save label even when nothing was edited.
  const [saved, setSaved] = useState<AgentPermissions>()
  const [isBusy, setIsBusy] = useState(false)

  // A preset replaces the whole set, edits made in the matrix included.
  function choose(chosen: Autonomy) {
    setPreset(chosen)
    // The copy is a new object each time, so choosing the same preset again after a save brings
    // the save label back.
    setPermissions({ ...autonomyPresetPermissions[chosen] })
  }
  async function save() {
    setIsBusy(true)
    try {
      await platform.saveAgentPermissions(agentId, permissions)
      // This is the object from the render in which the button was pressed. If something is edited
      // during the save, the current object is another one and the label stays at save.
      setSaved(permissions)
    } catch (error) {
      // The edits stay in place and saved is left alone, so the person can try again.
      tellFailure(t('aiPlatform.states.error'), error)
    }
    // The catch above swallows the failure, so this line is reached either way and the button is
    // freed.
    setIsBusy(false)
  }

  return (
    <>
      <PlatformContent>
        <SectionTitle>{t('aiPlatform.permissions.simple')}</SectionTitle>
        <ChoiceCards
          label={t('aiPlatform.permissions.simple')}
          value={preset}
          onChange={choose}
          options={AUTONOMY_PRESETS.map((id) => ({
            id,
            title: t(`aiPlatform.autonomy.${id}`),
            hint: t(`aiPlatform.autonomy.${id}Hint`),
          }))}
        />
        <HapticPressable
          aria-expanded={isOpen}
          className={css.toggle}
          onPress={() => setIsOpen((open) => !open)}
        >
          {t('aiPlatform.permissions.advanced')}
          <span aria-hidden>{isOpen ? '−' : '+'}</span>
        </HapticPressable>
        {isOpen && (
          <>
            <p className={css.note}>{t('aiPlatform.permissions.intersection')}</p>
            <PermissionMatrix
              rows={ACTION_PERMISSION_KEYS.map((key) => ({
                key,
                title: t(`aiPlatform.permissions.actions.${key}`),
              }))}
              permissions={permissions}
              onChange={setPermissions}
            />
          </>
        )}
        <div className={css.warning}>
          <NoteCard icon={warningOutline} tone="warning">
            {t('aiPlatform.permissions.danger')}
          </NoteCard>
        </div>
      </PlatformContent>
      <PlatformFooter>
        <PrimaryButton
          icon={shieldCheckmarkOutline}
          label={t(saved === permissions ? 'aiPlatform.saved' : 'aiPlatform.save')}
          busy={isBusy}
          onPress={() => void save()}
        />
      </PlatformFooter>
    </>
  )
}
