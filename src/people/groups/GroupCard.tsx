/*
 * Shows a group's picture, title and member count, and lets those who may manage it rename it or
 * change the picture. Renaming is left to its own sheet. For the picture, a sheet of choices leads
 * into save, which both choices share: one brings a picked image, the other null, and the result
 * goes to updateGroupPhoto. The card keeps no copy of the outcome and draws the group it is given.
 */
import { cameraOutline, createOutline, lockClosed, trashOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useMessenger, type Conversation, type GroupPhoto as Picture } from '../../messaging/index.ts'
import { errorText } from '../../ui/errorText.ts'
import { Avatar, Button, discColor, hapticConfirm, Icon, useAppAlert } from '../../ui/index.ts'
import { SecureActionSheet, type SheetAction } from '../../ui/sheets/index.ts'
import { PhotoButton, pickAvatarImage } from '../../ui/photo/index.ts'
import css from './GroupCard.module.css'
import { RenameGroupSheet } from './RenameGroupSheet.tsx'
import { wordsFor } from './words.ts'

type Props = { group: Conversation; count: number }

export function GroupCard({ group, count }: Props) {
  const { t } = useTranslation()
  const [isRenaming, setIsRenaming] = useState(false)
  return (
    <section className={css.card}>
      <GroupPhoto group={group} />
      <div className={css.text}>
        <h2>{group.title}</h2>
        <p>{t('chat.member', { count })}</p>
        <div className={css.foot}>
          {group.canManageMembers && (
            <Button
              look="plain"
              icon={createOutline}
              className={css.rename}
              onPress={() => setIsRenaming(true)}
            >
              {wordsFor(group).rename}
            </Button>
          )}
          <p className={css.tag}>
            <Icon icon={lockClosed} size={12} />
            {t('group.private')}
          </p>
        </div>
      </div>
      <RenameGroupSheet group={group} visible={isRenaming} onClose={() => setIsRenaming(false)} />
    </section>
  )
}

function GroupPhoto({ group }: { group: Conversation }) {
  const { t } = useTranslation()
  const { updateGroupPhoto } = useMessenger()
  const { showAlert } = useAppAlert()
  const [isChoosing, setIsChoosing] = useState(false)
  const [isBusy, setIsBusy] = useState(false)
  const words = wordsFor(group)
  // Goes to the plain avatar and to the button alike, so both have the same label, size and
  // colour.
  const picture = {
    label: group.avatar || group.title,
    uri: group.avatarUrl,
    size: 88,
    backgroundColor: discColor(group.id),
  }
  // Stands after the hooks, since their order must stay the same if canManageMembers changes while
  // the card is mounted.
  if (!group.canManageMembers) return <Avatar {...picture} />

  /** Null takes the picture away. */
  async function save(choose: () => Promise<Picture | null | undefined>) {
    setIsChoosing(false)
    try {
      const image = await choose()
      // Undefined, unlike null, leaves the picture as it was: nothing is sent and no alert
      // appears.
      if (image === undefined) return
      // Set after the choice, so the button isn't busy while a picture is still being picked.
      setIsBusy(true)
      await updateGroupPhoto(group.id, image)
      hapticConfirm()
    } catch (error) {
      showAlert(t('photos.uploadFailedTitle'), errorText(error, t('photos.saveFailed')))
    } finally {
      // Runs after the early return as well, where it changes nothing, and after a failure, where
      // it frees the button.
      setIsBusy(false)
    }
  }

  const change: SheetAction = {
    id: 'photo',
    title: t(group.avatarUrl ? 'photos.change' : 'photos.choose'),
    detail: group.aiRoom ? words.photo : t('photos.groupTitle'),
    icon: cameraOutline,
    onPress: () => void save(pickAvatarImage),
  }
  // Offered just when the group has an avatarUrl, as there is nothing to take away otherwise.
  const remove: SheetAction = {
    id: 'remove-photo',
    title: t('photos.remove'),
    detail: words.removePhoto,
    icon: trashOutline,
    tone: 'danger',
    // Gives save the same kind of function as the picker; its null passes the undefined check and
    // reaches updateGroupPhoto.
    onPress: () => void save(async () => null),
  }
  return (
    <>
      <PhotoButton {...picture} name={words.changePhoto} busy={isBusy} onPress={() => setIsChoosing(true)} />
      <SecureActionSheet
        visible={isChoosing}
        title={group.title}
        subtitle={words.photo}
        actions={group.avatarUrl ? [change, remove] : [change]}
        onClose={() => setIsChoosing(false)}
      />
    </>
  )
}
