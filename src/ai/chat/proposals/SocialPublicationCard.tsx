/*
 * Shows a post that would be published, or one that would be deleted, and asks before either
 * happens. Both cases share the same path: the button calls `publication.prepare`, the `prepared`
 * stage opens the sheet, and its confirmation calls `publication.execute`. Which case it is
 * changes the words, icons and tones, but not the order of the steps.
 */
import { imageOutline, paperPlane, send, trashOutline, videocamOutline } from 'ionicons/icons'
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { Button, Icon } from '../../../ui/index.ts'
import { ConfirmSheet } from '../../../ui/sheets/index.ts'
import card from '../cards/card.module.css'
import { ProposalCard } from './ProposalCard.tsx'
import css from './proposals.module.css'
import { isDeletion, type SocialPublication } from './publication.ts'

/** What an agent would publish, or take away again, as it would stand there. */
export function SocialPublicationCard({
  publication,
  busy,
}: {
  publication: SocialPublication
  busy: boolean
}) {
  const { t } = useTranslation()
  const { review, isBusy } = useStore(publication.store)
  if (!review) return null
  // Card and sheet both read the draft of the offer. The stage is used for nothing but opening the
  // sheet, so the post looks the same before and after preparation.
  const { draft } = review.offer
  const { connectionName, title, text, destination, mediaKind, testMode, providerPostId, providerPostUrl } =
    draft
  // Worked out once and used for card and sheet alike, so the two can't disagree on whether
  // something is being published or removed. A new difference between the cases should hang on
  // this value too.
  const removes = isDeletion(draft)
  // Names the post to be deleted: its id, and its address on a second line if there is one. With
  // id `42` and no address it is just `ID: 42`. For a publication it stays empty, which hides the
  // block both on the card and in the sheet.
  const post = removes ? [`ID: ${providerPostId}`, providerPostUrl].filter(Boolean).join('\n') : ''

  return (
    <ProposalCard
      icon={removes ? trashOutline : paperPlane}
      tone={removes ? 'bad' : undefined}
      kind={t(removes ? 'socialPublish.deleteTitle' : 'socialPublish.title')}
      name={connectionName}
      onClose={publication.close}
      disabled={isBusy || busy}
      next={
        <Button
          look={removes ? 'destroy' : 'primary'}
          icon={removes ? trashOutline : send}
          className={card.button}
          busy={isBusy}
          disabled={busy}
          onPress={() => void publication.prepare()}
        >
          {t(removes ? 'socialPublish.delete' : 'socialPublish.publish')}
        </Button>
      }
    >
      <p className={card.note}>{t(removes ? 'socialPublish.deleteHint' : 'socialPublish.hint')}</p>
      <div className={css.post}>
        {post && <p>{post}</p>}
        {testMode && <p className={css.eyebrow}>{t('socialPublish.testMode')}</p>}
        {title && <b>{title}</b>}
        {text && <p>{text}</p>}
        {destination && (
          <p className={css.eyebrow}>
            {t('socialPublish.destination')}: {destination}
          </p>
        )}
        {mediaKind && (
          <p className={css.media}>
            <Icon icon={mediaKind === 'video' ? videocamOutline : imageOutline} size={16} />
            {mediaKind}
          </p>
        )}
      </div>
      <ConfirmSheet
        visible={review.stage === 'prepared'}
        title={t(removes ? 'socialPublish.deleteConfirmTitle' : 'socialPublish.confirmTitle')}
        message={`${connectionName} · ${t(removes ? 'socialPublish.deleteConfirmMessage' : 'socialPublish.confirmMessage')}`}
        confirmLabel={t(removes ? 'socialPublish.delete' : 'socialPublish.publish')}
        tone={removes ? 'danger' : 'primary'}
        onClose={publication.back}
        onConfirm={() => void publication.execute()}
      >
        {post && <pre className={css.code}>{post}</pre>}
      </ConfirmSheet>
    </ProposalCard>
  )
}
