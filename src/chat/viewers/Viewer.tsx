import { close } from 'ionicons/icons'
import { useEffect, useState } from 'react'

import { IconButton, Modal, Spinner } from '../../ui/index.ts'
import type { LentFile } from '../media/files.ts'
import { useChat } from '../useChat.ts'
import css from './Viewer.module.css'
import type { OpenDocument, Viewed } from './viewers.ts'

export default function Viewer({ viewed }: { viewed: Viewed }) {
  if (viewed.kind === 'document') return <Text document={viewed} />
  return <Picture viewed={viewed} />
}

/** The words of a short text; any other file is for other programs. */
function Text({ document: { name, text, error } }: { document: OpenDocument }) {
  const { viewers } = useChat()
  return (
    <Modal visible onRequestClose={viewers.close} label={name}>
      <article className={css.text}>
        <h2>{name}</h2>
        <IconButton icon={close} label="Закрыть" onPress={viewers.close} />
        <pre>{error ?? text}</pre>
      </article>
    </Modal>
  )
}

function Picture({ viewed }: { viewed: Exclude<Viewed, OpenDocument> }) {
  const { viewers } = useChat()
  const id = 'messageId' in viewed ? viewed.messageId : 'ids' in viewed ? viewed.ids[viewed.index] : undefined
  const file = useFile(id)
  return (
    <Modal visible onRequestClose={viewers.close} label="Просмотр">
      <button type="button" className={css.ground} aria-label="Закрыть" onClick={viewers.close}>
        {!file && <Spinner />}
        {file && viewed.kind === 'photos' && <img src={file.uri} alt="" />}
      </button>
      {file && viewed.kind === 'video' && <video className={css.film} src={file.uri} controls autoPlay />}
    </Modal>
  )
}

function useFile(messageId: string | undefined) {
  const { files, viewers } = useChat()
  const [file, setFile] = useState<LentFile>()
  useEffect(() => {
    if (!messageId) return undefined
    const looking = new AbortController()
    const { signal } = looking
    const lent = files.take(messageId, { signal })
    lent.then((taken) => !signal.aborted && setFile(taken)).catch(() => !signal.aborted && viewers.close())
    return () => {
      looking.abort()
      lent.then(({ release }) => release()).catch(() => {})
    }
  }, [files, viewers, messageId])
  return file
}
