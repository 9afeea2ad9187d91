/*
 * Draws the part of a task edit that deals with its files: a heading tells what will become of
 * them, and buttons change that. The choice travels as one value, where undefined keeps the task's
 * files, an empty list removes them and a filled list replaces them. The document and image
 * components add translated words and previews around one shared section. None of them holds
 * state: a press goes up through the callbacks and comes back as new props.
 */
import { close, documentTextOutline } from 'ionicons/icons'
import type { ReactNode } from 'react'
import type { BrainDocument, BrainImage } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { useTranslation } from '../../../i18n/index.ts'
import { shortFileName } from '../../../media/documents/shortFileName.ts'
import { Button, Icon, IconButton } from '../../../ui/index.ts'
import { MOST_DOCUMENTS } from './editors.ts'
import css from './TaskFileChanges.module.css'

type Props<File> = {
  /**
   * Switches off the buttons here, so that nothing changes while the caller is at work.
   */
  busy: boolean
  /**
   * Hands nothing over: files that were picked arrive later as new props.
   */
  onPick: () => void
  /** Nothing: those of the task stay. None: it goes on without. */
  onChange: (files: File[] | undefined) => void
}

/**
 * Removing the last document one by one leaves an empty list, which means that the task goes on
 * without documents, not that it keeps its old ones. Choosing is switched off at the limit,
 * because a picked document is added to those already here.
 */
export function TaskDocumentChanges({
  documents,
  busy,
  onPick,
  onChange,
}: Props<BrainDocument> & { documents: BrainDocument[] | undefined }) {
  const { t } = useTranslation()
  return (
    <Changes
      files={documents}
      busy={busy}
      isFull={(documents?.length ?? 0) >= MOST_DOCUMENTS}
      words={{
        keep: t('brainTask.keepDocuments'),
        none: t('brainTask.removeDocuments'),
        other: t('brainTask.replaceDocuments', { count: documents?.length ?? 0 }),
        choose: t('brainTask.chooseDocuments'),
        hint: t('brainTask.documentChangeHint'),
      }}
      onPick={onPick}
      onChange={onChange}
    >
      {documents?.map(({ id, name }) => (
        <p key={id} className={css.document}>
          <Icon icon={documentTextOutline} size={18} />
          <span title={name}>{shortFileName(name)}</span>
          <IconButton
            icon={close}
            iconSize={16}
            label={t('chat.removeAttachment')}
            disabled={busy}
            onPress={() => onChange(documents.filter((one) => one.id !== id))}
          />
        </p>
      ))}
    </Changes>
  )
}

/**
 * Has no upper count, since a new pick takes the place of the whole list. The previews are drawn
 * from the base64 data in the images themselves, so there is no object URL to release.
 */
export function TaskImageChanges({
  images,
  busy,
  onPick,
  onChange,
}: Props<BrainImage> & { images: BrainImage[] | undefined }) {
  const { t } = useTranslation()
  return (
    <Changes
      files={images}
      busy={busy}
      words={{
        keep: t('brainTask.keepImages'),
        none: t('brainTask.removeImages'),
        other: t('brainTask.replaceImages', { count: images?.length ?? 0 }),
        choose: t('brainTask.chooseImages'),
        hint: t('brainTask.imageChangeHint'),
      }}
      onPick={onPick}
      onChange={onChange}
    >
      {!!images?.length && (
        <div className={css.images}>
          {images.map(({ id, mimeType, data }, index) => (
            <img
              key={id}
              src={`data:${mimeType};base64,${data}`}
              alt={t('brainTask.inputImage', { index: index + 1 })}
            />
          ))}
        </div>
      )}
    </Changes>
  )
}

type Words = { keep: string; none: string; other: string; choose: string; hint: string }

/** One line says what will be; the buttons change it. */
function Changes<File>({
  files,
  busy,
  isFull = false,
  words,
  onPick,
  onChange,
  children,
}: Props<File> & { files: File[] | undefined; isFull?: boolean; words: Words; children: ReactNode }) {
  const button = { look: 'muted', className: css.button } as const
  // With undefined the heading says keep, and the buttons are choose and remove. With an empty
  // list it says remove, and the buttons are choose and keep. With two files it says replace, and
  // all three buttons are there.
  return (
    <section className={css.changes}>
      <h3>{files ? (files.length ? words.other : words.none) : words.keep}</h3>
      {children}
      <div className={css.buttons}>
        <Button {...button} disabled={busy || isFull} onPress={onPick}>
          {words.choose}
        </Button>
        {files && (
          <Button {...button} disabled={busy} onPress={() => onChange(undefined)}>
            {words.keep}
          </Button>
        )}
        {files?.length !== 0 && (
          <Button {...button} disabled={busy} onPress={() => onChange([])}>
            {words.none}
          </Button>
        )}
      </div>
      {files && <p className={css.hint}>{words.hint}</p>}
    </section>
  )
}
