/*
 * Shows a project's browser sessions and lets a person add, open or close one. Work on a session
 * goes through one helper that marks what is busy, tells of a failure and clears the mark.
 * Creating and opening both give a live view address, which is shown outside the app; the list is
 * read again once the window has the focus back. The draft of a new session is kept here, while
 * the form only displays it and reports edits.
 */
import { add, shieldCheckmarkOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useScreenParams } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { BrowserSession } from '../../data/index.ts'
import {
  ListStillReading,
  NoteCard,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PrimaryButton,
  SectionTitle,
  Stack,
  SurfaceCard,
  useAlerts,
  useReading,
} from '../../kit/index.ts'
import css from './BrowserSessionsScreen.module.css'
import { emptySession, NewSessionForm } from './NewSessionForm.tsx'
import { SessionCard } from './SessionCard.tsx'
import { visitOutside } from './visitOutside.ts'

export function BrowserSessionsScreen() {
  const { t } = useTranslation()
  const { projectId = '' } = useScreenParams()
  const { platform } = useAi()
  const { askBefore, tellFailure } = useAlerts()
  const {
    value: sessions,
    failed,
    again,
  } = useReading(() => platform.listBrowserSessions(projectId), projectId)
  const [isAdding, setIsAdding] = useState(false)
  // Kept outside the form, so cancelling hides the form but not what was typed: it is there again
  // at the next "add". Only a successful creation empties it.
  const [wanted, setWanted] = useState(emptySession)
  /** "create", or the session that is being opened or closed. */
  const [busy, setBusy] = useState('')

  // Runs one piece of work under a mark. With a session's id as the mark just that card is busy;
  // with "create" it is the form.
  async function during(what: string, work: () => Promise<void>) {
    setBusy(what)
    // The failure ends here as a message, so the line below runs either way and no card stays
    // busy.
    await work().catch((error: unknown) =>
      tellFailure(t('aiPlatform.browser.errorTitle'), error, t('aiPlatform.browser.errorHint')),
    )
    setBusy('')
  }
  // Not awaited by its callers: the busy mark goes once the page has been asked for, not when the
  // person returns. The second reading picks up what changed in the meantime.
  const show = ({ liveViewUrl }: { liveViewUrl: string }) => void visitOutside(liveViewUrl).then(again)

  const create = () =>
    during('create', async () => {
      const { name, address } = wanted
      // Trimmed here because the form tests trimmed text but hands on what was typed.
      const made = await platform.createBrowserSession(projectId, name.trim(), address.trim())
      // Reached only when the service has answered, so a failed attempt leaves the form open with
      // its text.
      setIsAdding(false)
      setWanted(emptySession)
      // Lists the new session at once, without waiting for the return from its page.
      again()
      show(made)
    })
  const open = ({ id }: BrowserSession) =>
    during(id, async () => show(await platform.openBrowserSession(projectId, id)))
  // Nothing is marked busy while the question stands; the work begins with the confirmation. The
  // list is read again only if closing succeeded.
  const close = ({ id, name }: BrowserSession) =>
    askBefore(
      {
        title: t('aiPlatform.browser.closeTitle'),
        message: t('aiPlatform.browser.closeHint', { name }),
        action: t('aiPlatform.browser.close'),
      },
      () => void during(id, () => platform.closeBrowserSession(projectId, id).then(again)),
    )

  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.browser.title')} subtitle={t('aiPlatform.browser.subtitle')} />
      <PlatformContent expecting={!sessions && !failed}>
        <NoteCard
          accent
          icon={shieldCheckmarkOutline}
          // nobody knows that before there is one
          {...(sessions?.length && { title: t('aiPlatform.browser.protectedTitle') })}
        >
          {t('aiPlatform.browser.protectedHint')}
        </NoteCard>
        <SectionTitle>{t('aiPlatform.browser.active')}</SectionTitle>
        <Stack>
          {sessions ? (
            sessions.map((session) => (
              <SessionCard
                key={session.id}
                session={session}
                busy={busy === session.id}
                onOpen={() => void open(session)}
                onClose={() => close(session)}
              />
            ))
          ) : (
            <ListStillReading again={failed ? again : undefined} />
          )}
          {sessions?.length === 0 && (
            <SurfaceCard>
              <p className={css.nothing}>{t('aiPlatform.browser.empty')}</p>
            </SurfaceCard>
          )}
        </Stack>
        <div className={css.add}>
          {isAdding ? (
            <NewSessionForm
              value={wanted}
              busy={busy === 'create'}
              onChange={setWanted}
              onSubmit={() => void create()}
              onCancel={() => setIsAdding(false)}
            />
          ) : (
            <PrimaryButton icon={add} label={t('aiPlatform.browser.add')} onPress={() => setIsAdding(true)} />
          )}
        </div>
      </PlatformContent>
    </PlatformScreen>
  )
}
