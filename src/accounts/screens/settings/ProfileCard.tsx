/*
 * Shows the person's own profile: photo, name, an identifier to copy and a hint about how the
 * profile is kept. ProfileCard reads the user once and hands it to Photo and Identifier, which
 * have their own busy and copied states. Photo changes go through updateProfilePhoto, while names
 * are edited in NameDialog.
 */
import { checkmark, copyOutline, createOutline, lockClosed, shieldCheckmark } from 'ionicons/icons'
import { useState } from 'react'

import { useTranslation, type TextKey } from '../../../i18n/index.ts'
import { hasAutomaticPhoneHandle, ownProfileIdentifier } from '../../../messaging/profiles/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import {
  discColor,
  hapticConfirm,
  HapticPressable,
  Icon,
  IconButton,
  useAppAlert,
  useCopy,
  useWideWindow,
} from '../../../ui/index.ts'
import { PhotoButton, pickAvatarImage } from '../../../ui/photo/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import type { AuthUser, PickedAvatarImage } from '../../types.ts'
import { NameDialog } from './NameDialog.tsx'
import css from './ProfileCard.module.css'

export function ProfileCard() {
  const { t } = useTranslation()
  const { user } = useAuth()
  // The dialog is mounted only while this is true, so each opening starts with fresh fields taken
  // from the current user.
  const [isNaming, setIsNaming] = useState(false)

  return (
    <section className={css.card}>
      <p className={css.tag}>
        <Icon icon={lockClosed} size={12} />
        {t('settings.privateProfile')}
      </p>
      <Icon icon={shieldCheckmark} size={24} className={css.shield} />
      <Photo user={user} />
      <div className={css.text}>
        <div className={css.name}>
          <h2 className={css.cut}>{user?.displayName ?? t('settings.anonymous')}</h2>
          <IconButton
            icon={createOutline}
            iconSize={18}
            label={t('entry.editName')}
            onPress={() => setIsNaming(true)}
          />
        </div>
        <Identifier user={user} />
        <p className={css.hint}>{t(hintFor(user))}</p>
      </div>
      {isNaming && <NameDialog onClose={() => setIsNaming(false)} />}
    </section>
  )
}

/**
 * The first match wins, so the order matters: a protected profile with a phone gets the password
 * login hint, and an unprotected linked one with a phone gets the phone hint, not the linked one.
 * Without a user the answer is the plain account text.
 */
function hintFor(user: AuthUser | null): TextKey {
  if (user?.isProtected) return user.phone ? 'phoneAuth.passwordLoginHint' : 'profileRecovery.protectedHint'
  if (user?.phone) return 'phoneAuth.phoneProfileHint'
  if (user?.isLinkedProfile) return 'deviceLink.profileLinked'
  return user?.isAnonymous ? 'settings.profileAnonymous' : 'settings.profileAccount'
}

function Photo({ user }: { user: AuthUser | null }) {
  const { t } = useTranslation()
  const { updateProfilePhoto } = useAuth()
  const { showAlert } = useAppAlert()
  const wide = useWideWindow()
  const [isBusy, setIsBusy] = useState(false)

  // Choosing is passed in as a function so that picking and removing share one path. An image is
  // uploaded, null removes the photo, and undefined means that nothing was chosen and ends without
  // a change.
  async function save(choose: () => Promise<PickedAvatarImage | null | undefined>) {
    if (isBusy) return
    try {
      const image = await choose()
      if (image === undefined) return
      // Set only after the choice, so the button does not look busy while the person is still
      // picking.
      setIsBusy(true)
      await updateProfilePhoto(image)
      hapticConfirm()
    } catch (error) {
      showAlert(t('photos.uploadFailedTitle'), errorText(error, t('photos.saveFailed')))
    } finally {
      // Also runs after the early return for undefined, where the flag was never set and nothing
      // changes.
      setIsBusy(false)
    }
  }

  function change() {
    // With no photo there is nothing to remove, so the picker opens at once; otherwise an alert
    // asks whether to change or remove it.
    if (!user?.avatarUrl) {
      void save(pickAvatarImage)
      return
    }
    showAlert(
      t('photos.profileTitle'),
      undefined,
      [
        { text: t('photos.change'), onPress: () => void save(pickAvatarImage) },
        { text: t('photos.remove'), style: 'destructive', onPress: () => void save(async () => null) },
        { text: t('common.cancel'), style: 'cancel' },
      ],
      { tone: 'info' },
    )
  }

  // Without a user the button shows a question mark and gets no colour; with one, the colour is
  // derived from the id, not from the name.
  return (
    <PhotoButton
      name={t('photos.profileTitle')}
      busy={isBusy}
      onPress={change}
      label={user?.displayName ?? '?'}
      uri={user?.avatarUrl}
      backgroundColor={user ? discColor(user.id) : undefined}
      size={wide ? 70 : 76}
      online
    />
  )
}

function Identifier({ user }: { user: AuthUser | null }) {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  const { isCopied, copy } = useCopy({
    onFailed: () => showAlert('Не удалось скопировать', 'Попробуйте ещё раз.'),
  })
  const identifier = ownProfileIdentifier(user)

  // The same string is shown and copied. Only the accessible label tells a phone from a handle;
  // the visible word after the icon switches between copy and copied.
  return (
    <HapticPressable
      className={css.identifier}
      aria-label={t(hasAutomaticPhoneHandle(user) ? 'phoneAuth.copyPhone' : 'settings.copyHandleLabel')}
      onPress={() => void copy(identifier)}
    >
      <span className={css.cut}>{identifier}</span>
      <Icon icon={isCopied ? checkmark : copyOutline} size={15} />
      {t(isCopied ? 'contactProfile.copied' : 'settings.copyHandle')}
    </HapticPressable>
  )
}
