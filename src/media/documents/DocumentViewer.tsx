/*
 * Shows a file in a modal window: its name and size, a way to save it, and its text if there is
 * one to read. Reading progress and errors come in as props, for nothing is loaded here. The
 * viewer chooses how to save and hands that to Download, which keeps the state of the saving;
 * Pages cuts the text and keeps the current page.
 */
import { close, documentOutline, downloadOutline } from 'ionicons/icons'
import { useMemo, useState } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { DesktopWindowTitlebar } from '../../page/layout/DesktopWindowTitlebar.tsx'
import { Button, Icon, IconButton, Modal, Spinner, usePressBeside } from '../../ui/index.ts'
import { saveDocument, saveFile, type SaveResult } from '../saving/index.ts'
import css from './DocumentViewer.module.css'
import { formatFileBytes } from './fileBytes.ts'
import { pagesOf } from './pages.ts'

type Props = {
  visible: boolean
  onClose: () => void
  onGone?: () => void
  name: string
  /** Only short texts are read here; any other file is for other programs. */
  text?: string | undefined
  /** Where the file can be saved from. */
  uri?: string | undefined
  bytes?: Uint8Array<ArrayBuffer> | undefined
  /**
   * Used only when saving from the address; saving from bytes passes the name alone.
   */
  mimeType?: string | undefined
  /**
   * Zero and unknown alike leave the size out.
   */
  size?: number | undefined
  /** The file is still being read, and how much of it has been. */
  busy?: boolean
  /**
   * From 0 to 1, shown rounded down as a percentage while busy. Left out, the spinner stands
   * alone.
   */
  progress?: number
  /** Why it can't be opened. */
  error?: string | undefined
}

export function DocumentViewer({ visible, onClose, onGone, name, text, error, ...file }: Props) {
  const { t } = useTranslation()
  const { uri, bytes, mimeType, size, busy, progress } = file
  // The address wins when both sources are there. With neither, save stays undefined and the
  // header has no download button; an empty name hides it too.
  const save = uri ? () => saveFile(uri, name, mimeType) : bytes && (() => saveDocument(bytes, name))
  const beside = usePressBeside(onClose)
  return (
    <Modal visible={visible} onRequestClose={onClose} onGone={onGone} label={name || t('documents.title')}>
      <article className={text ? css.page : css.card} {...beside}>
        <DesktopWindowTitlebar modal />
        <header className={css.header}>
          <i className={css.sign}>
            <Icon icon={documentOutline} size={text ? 22 : 34} />
          </i>
          <div className={css.about}>
            <h2 dir="auto">{name || t('documents.title')}</h2>
            {!!size && <p>{formatFileBytes(size)}</p>}
          </div>
          {save && name && <Download save={save} />}
        </header>
        <IconButton icon={close} label={t('common.close')} className={css.close} onPress={onClose} />
        {busy && (
          <p className={css.busy}>
            <Spinner label={t('documents.reading')} />
            {progress !== undefined && `${Math.floor(progress * 100)}%`}
          </p>
        )}
        {error && <p className={css.error}>{error}</p>}
        {text && <Pages text={text} />}
      </article>
    </Modal>
  )
}

/**
 * Must have a key for each SaveResult, since the result is used as the index. An empty text means
 * that nothing is said.
 */
const outcomes = {
  saved: 'Файл сохранён',
  failed: 'Не удалось сохранить файл. Попробуйте ещё раз.',
  cancelled: '',
  started: '',
}

function Download({ save }: { save: () => Promise<SaveResult> }) {
  const [isSaving, setIsSaving] = useState(false)
  // Doubles as the state before any attempt, because its text is empty.
  const [outcome, setOutcome] = useState<keyof typeof outcomes>('cancelled')
  async function press() {
    setIsSaving(true)
    // Wipes the earlier message first. Without it a second failure in a row would leave the
    // alert's text unchanged, with nothing new for a screen reader to announce.
    setOutcome('cancelled')
    // A rejected save becomes an outcome like the others, so the next line still runs and the
    // button can be pressed again.
    setOutcome(await save().catch(() => 'failed' as const))
    setIsSaving(false)
  }
  return (
    <div className={css.download}>
      <Button icon={downloadOutline} disabled={isSaving} data-autofocus onPress={() => void press()}>
        {isSaving ? 'Сохранение…' : 'Скачать файл'}
      </Button>
      <p role="alert" className={outcome === 'failed' ? css.failed : undefined}>
        {outcomes[outcome]}
      </p>
    </div>
  )
}

/**
 * Expects a text that isn't empty; the viewer draws nothing of this otherwise. The page number is
 * the key of the text's element, so each turn makes a new one that begins at its top.
 */
function Pages({ text }: { text: string }) {
  const { t } = useTranslation()
  // Cut again only when the text changes, not at each turn of a page.
  const pages = useMemo(() => pagesOf(text), [text])
  // Counted from 0, while the label shows page + 1. The buttons are disabled at both ends, which
  // keeps the index within the pages.
  const [page, setPage] = useState(0)
  return (
    <>
      <pre key={page} className={css.text} tabIndex={0} dir="auto">
        {pages[page]}
      </pre>
      {pages.length > 1 && (
        <nav className={css.pages}>
          <Button look="muted" disabled={page === 0} onPress={() => setPage(page - 1)}>
            {t('documents.previous')}
          </Button>
          {t('documents.page', { page: page + 1, count: pages.length })}
          <Button look="muted" disabled={page === pages.length - 1} onPress={() => setPage(page + 1)}>
            {t('documents.next')}
          </Button>
        </nav>
      )}
    </>
  )
}
