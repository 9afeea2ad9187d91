import { useEffect, useState } from 'react'
import { pickSquarePhoto } from '../../ui/photo/index.ts'
import { messageOf } from '../client/errors.ts'
import { useCloudClient } from '../CloudProvider.tsx'
import css from './CloudAvatar.module.css'
import { CloudButton } from './CloudButton.tsx'
import { CloudText } from './CloudText.tsx'
import { type CloudKind, KindDisc } from './KindDisc.tsx'

const SIZE = 72

type Props = {
  fileId?: string | undefined
  /** Whose it is: stands in its place until it is there. */
  of: { id: string; kind: CloudKind }
  /** Saves the new one. Without it the picture is only shown. */
  onChange?: (fileId: string) => Promise<unknown>
  disabled?: boolean
}

/** The picture of a bot or a channel, which only those who may see it can fetch. */
export function CloudAvatar({ fileId, of, onChange, disabled = false }: Props) {
  const image = useImage(fileId)
  const picture = (
    <span className={css.picture}>
      <KindDisc {...of} size={SIZE} />
      {image && <img key={image} src={image} alt="Аватар" draggable={false} />}
    </span>
  )
  if (!onChange) return picture
  return (
    <div className={css.row}>
      {picture}
      <ChangeButton isFirst={!fileId} onChange={onChange} disabled={disabled} />
    </div>
  )
}

function ChangeButton({
  isFirst,
  onChange,
  disabled,
}: { isFirst: boolean } & Required<Pick<Props, 'onChange' | 'disabled'>>) {
  const { upload } = useCloudClient()
  const [isUploading, setIsUploading] = useState(false)
  const [error, setError] = useState('')

  async function change() {
    setError('')
    try {
      const photo = await pickSquarePhoto().catch(() => {
        throw new Error('Выберите файл изображения')
      })
      if (!photo) return
      setIsUploading(true)
      const picked = { name: 'avatar.jpg', file: photo }
      const { file_id, mime_type } = await upload(picked, crypto.randomUUID())
      if (!mime_type.startsWith('image/')) throw new Error('Выберите файл изображения')
      await onChange(file_id)
    } catch (error) {
      setError(messageOf(error, 'Не удалось сохранить аватар'))
    } finally {
      setIsUploading(false)
    }
  }

  return (
    <div className={css.change}>
      <CloudButton
        secondary
        title={isUploading ? 'Загрузка…' : isFirst ? 'Добавить аватар' : 'Изменить аватар'}
        disabled={disabled || isUploading}
        onPress={() => void change()}
      />
      {error && <CloudText error>{error}</CloudText>}
    </div>
  )
}

/** The address of its bytes in this page; undefined as long as they aren't there, and when they can't be had. */
function useImage(fileId: string | undefined): string | undefined {
  const { download } = useCloudClient()
  const [image, setImage] = useState<{ fileId: string; url: string }>()

  useEffect(() => {
    if (!fileId) return undefined
    let isCurrent = true
    let url: string | undefined
    async function load(id: string) {
      const file = await download(id)
      if (!file || !isCurrent) return
      url = URL.createObjectURL(file.bytes)
      const picture = new Image()
      picture.src = url
      await picture.decode() // shown whole or not at all
      if (isCurrent) setImage({ fileId: id, url })
    }
    void load(fileId).catch(() => {}) // whoever may not see it sees the disc
    return () => {
      isCurrent = false
      if (url) URL.revokeObjectURL(url)
    }
  }, [fileId, download])

  return image?.fileId === fileId ? image?.url : undefined
}
