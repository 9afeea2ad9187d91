/*
 * Offers the sources a file can come from, in a sheet whose visibility lives in the attaching
 * store. A choice closes the sheet and starts its pick, and the files picked then replace those in
 * the draft.
 */
import { documentOutline, imagesOutline, videocamOutline } from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { SecureActionSheet } from '../../../ui/sheets/index.ts'
import { useChat, useSlice } from '../../useChat.ts'

/** Where to take the files from. */
export function AttachSheet() {
  const { t } = useTranslation()
  const { attaching } = useChat()
  const isOpen = useSlice(attaching, (state) => state.isSheetOpen)
  // False until the question that openSheet asks is answered, so the document row may join a sheet
  // that is already open. Without a foundation it stays false.
  const takesDocuments = useSlice(attaching, (state) => state.takesDocuments)
  // The promise can be dropped: the pick catches its own failure and shows it as an alert.
  const then = (pick: () => Promise<void>) => () => {
    attaching.closeSheet()
    void pick()
  }
  return (
    <SecureActionSheet
      visible={isOpen}
      title={t('chat.attachTitle')}
      subtitle={t('chat.attachHint')}
      onClose={attaching.closeSheet}
      actions={[
        {
          id: 'video',
          icon: videocamOutline,
          title: 'Видео',
          detail: 'Выбрать одно видео',
          onPress: then(attaching.pickVideo),
        },
        {
          id: 'gallery',
          icon: imagesOutline,
          title: t('chat.gallery'),
          detail: t('chat.galleryHint'),
          onPress: then(attaching.pickPhotos),
        },
        ...(takesDocuments
          ? [
              {
                id: 'document',
                icon: documentOutline,
                title: t('documents.title'),
                detail: attaching.documentHint() ?? 'Выбрать файл',
                onPress: then(attaching.pickDocument),
              },
            ]
          : []),
      ]}
    />
  )
}
