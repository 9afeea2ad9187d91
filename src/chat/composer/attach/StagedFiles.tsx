/*
 * Shows the files that wait in the draft, and hides itself when there are none. One file gets a
 * wide row with its name or kind, several get a strip of numbered tiles. Nothing is kept here:
 * removing and moving go through attaching by index, which writes a new list to the draft, and
 * that list is drawn again.
 */
import { arrowBack, close, documentOutline, play } from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { shortFileName } from '../../../media/documents/shortFileName.ts'
import type { Attachment } from '../../../messaging/index.ts'
import { Icon, IconButton } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import css from './StagedFiles.module.css'

/** What will go with the words. */
export function StagedFiles() {
  const { draft } = useChat()
  const files = useSlice(draft, (state) => state.files)
  if (!files.length) return null
  return files.length === 1 ? <Single file={files[0]} /> : <Strip photos={files} />
}

/**
 * It is the only file, so its index is 0. A picture needs its local address to be drawn, while a
 * video or a document has an icon as well.
 */
function Single({ file: { kind, localUri, fileName } }: { file: Attachment }) {
  const { t } = useTranslation()
  const { attaching } = useChat()
  return (
    <div className={css.single}>
      <span className={css.picture}>
        {kind === 'image' && localUri && <StagedPhoto uri={localUri} />}
        {kind === 'video' && <video src={localUri} muted />}
        {kind !== 'image' && <Icon icon={kind === 'video' ? play : documentOutline} />}
      </span>
      <p>
        <b title={fileName}>
          {kind === 'document'
            ? shortFileName(fileName ?? '')
            : t(kind === 'video' ? 'chat.videoSelected' : 'chat.photoSelected')}
        </b>
        <span>{kind === 'document' ? (attaching.documentHint() ?? 'Файл') : t('chat.attachmentHint')}</span>
      </p>
      <IconButton icon={close} label={t('chat.removeAttachment')} onPress={() => attaching.remove(0)} />
    </div>
  )
}

/** Once it was seen here, its message has nothing to wait for. */
function StagedPhoto({ uri }: { uri: string }) {
  // Tells the chat's pictures once the browser has loaded this address, not when the tile is first
  // drawn.
  const { pictures } = useChat()
  return <img src={uri} alt="" draggable={false} onLoad={() => pictures.isShown(uri)} />
}

/** In the order in which they will stand in the album. */
function Strip({ photos }: { photos: readonly Attachment[] }) {
  // Keys are file ids, so a tile keeps its loaded picture when it moves. The arrow at index 2
  // turns a, b, c into a, c, b. The first tile has none, since moveLeft(0) would splice at -1, the
  // end of the list.
  const { attaching } = useChat()
  return (
    <div className={css.strip}>
      {photos.map(({ id, localUri }, index) => (
        <span key={id} className={css.tile}>
          {localUri && <StagedPhoto uri={localUri} />}
          <em>{index + 1}</em>
          <button
            type="button"
            className={css.remove}
            aria-label={`Убрать фото ${index + 1}`}
            onClick={() => attaching.remove(index)}
          >
            <Icon icon={close} size={13} />
          </button>
          {index > 0 && (
            <button
              type="button"
              className={css.left}
              aria-label={`Переместить фото ${index + 1} влево`}
              onClick={() => attaching.moveLeft(index)}
            >
              <Icon icon={arrowBack} size={13} />
            </button>
          )}
        </span>
      ))}
    </div>
  )
}
