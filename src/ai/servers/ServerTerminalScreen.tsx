/*
 * Lists servers and lets the user add, edit and remove them; outside managing it also shows a
 * terminal for the selected one. The route's parameters decide the mode, useServers supplies the
 * list and the selection, and useSaving verifies what is typed into the form. A saved server flows
 * back through put and select, after which the form closes. Form and search text live here,
 * because several parts of the screen read or change them.
 */
import { add, peopleOutline, serverOutline, terminalOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useScreenParams } from '../../page/navigation/index.ts'
import { IconButton, SearchField } from '../../ui/index.ts'
import {
  NoteCard,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PlatformState,
  ReadAgainRow,
  SectionTitle,
  Stack,
} from '../kit/index.ts'
import { emptyForm, formOf, type ServerForm } from './form/serverForm.ts'
import { ServerFormCard } from './form/ServerFormCard.tsx'
import { FEW, findServers } from './list/addresses.ts'
import { ManagedServers } from './list/ManagedServers.tsx'
import { ServerPicker } from './list/ServerPicker.tsx'
import css from './ServerTerminalScreen.module.css'
import { Terminal } from './terminal/Terminal.tsx'
import { useSaving } from './useSaving.ts'
import { useServers } from './useServers.ts'

/**
 * The titles and hints are the last part of a translation key; as const keeps them literal, so
 * that the composed keys stay exact types.
 */
const banners = {
  managing: { icon: serverOutline, title: 'manageTitle', hint: 'manageHint' },
  shared: { icon: peopleOutline, title: 'sharedSession', hint: 'sharedSessionHint' },
  own: { icon: terminalOutline, title: 'heroTitle', hint: 'heroHint' },
} as const

/** A project's servers are managed here. One's own, and those of a room, are also given commands. */
export function ServerTerminalScreen() {
  const { t } = useTranslation()
  const params = useScreenParams()
  // A missing parameter becomes '' and blanks are cut off, so a projectId of two spaces counts as
  // no project.
  const [projectId, conversationId, first] = [
    params.projectId,
    params.conversationId,
    params.connectionId,
  ].map((text = '') => text.trim())
  // A project is enough to switch to managing, whatever manageOnly says; the terminal is then not
  // rendered.
  const isManaging = params.manageOnly === '1' || !!projectId
  const { reading, servers, selected, select, put, tell, askToRemove } = useServers(projectId, first)
  // Undefined means that no form is open. One with a connectionId edits that server, one without
  // it adds a new one.
  const [form, setForm] = useState<ServerForm>()
  const [search, setSearch] = useState('')
  const saving = useSaving({
    projectId,
    tell,
    onSaved(server) {
      // The server itself is handed over before it is selected, since select gets nothing but its
      // id. The form closes last, and stays open with its text when nothing was saved.
      put(server)
      select(server.id)
      setForm(undefined)
    },
  })

  // Managing wins over a conversation: with both a projectId and a conversationId the banner is
  // the managing one.
  const banner = banners[isManaging ? 'managing' : conversationId ? 'shared' : 'own']
  // Narrows just what is listed. The count in the heading and the choice between list and empty
  // state don't depend on the search.
  const found = findServers(servers, search)
  // Measured by all servers and not by those found, or the field would vanish while somebody types
  // a query with few matches. Up to FEW servers this is false, which React renders as nothing.
  const searchField = servers.length > FEW && (
    <div className={css.search}>
      <SearchField label={t('serverTerminal.searchServers')} value={search} onChangeText={setSearch} />
    </div>
  )
  // Also replaces a form that is open for editing. The card's key then changes from the server's
  // id to 'new', so React mounts a fresh card.
  const addServer = () => setForm(emptyForm)

  return (
    <PlatformScreen>
      <PlatformHeader
        title={t(isManaging ? 'serverTerminal.manageTitle' : 'serverTerminal.title')}
        subtitle={t(isManaging ? 'aiPlatform.connections.subtitle' : 'serverTerminal.headerHint')}
        right={<IconButton icon={add} iconSize={24} label={t('serverTerminal.add')} onPress={addServer} />}
      />
      <PlatformContent>
        <Stack>
          <NoteCard accent icon={banner.icon} title={t(`serverTerminal.${banner.title}`)}>
            {t(`serverTerminal.${banner.hint}`)}
          </NoteCard>
          {form && (
            <ServerFormCard
              key={form.connectionId ?? 'new'}
              form={form}
              busy={saving.isBusy}
              onChange={setForm}
              onSubmit={() => void saving.verify(form)}
              onClose={() => setForm(undefined)}
            />
          )}
        </Stack>
        <SectionTitle action={reading.value && <span className={css.count}>{servers.length}</span>}>
          {t('serverTerminal.connections')}
        </SectionTitle>
        {!reading.value ? (
          reading.failed ? (
            <ReadAgainRow onPress={reading.again} />
          ) : (
            <PlatformState loading icon={serverOutline} title={t('serverTerminal.loading')} description="" />
          )
        ) : !selected ? (
          !form && (
            <PlatformState
              icon={serverOutline}
              title={t('serverTerminal.emptyTitle')}
              description={t('serverTerminal.emptyHint')}
              actionLabel={t('serverTerminal.add')}
              onAction={addServer}
            />
          )
        ) : isManaging ? (
          <Stack>
            {searchField}
            <ManagedServers
              servers={found}
              onEdit={(server) => setForm(formOf(server))}
              onDelete={askToRemove}
            />
          </Stack>
        ) : (
          <>
            <ServerPicker
              servers={found}
              selected={selected}
              search={searchField}
              onSelect={({ id }) => {
                select(id)
                // The search has done its work once a server is picked; clearing it keeps the old
                // query from narrowing the list further.
                setSearch('')
              }}
              onDelete={askToRemove}
            />
            <Terminal
              server={selected}
              command={params.command ?? ''}
              conversationId={conversationId}
              onMoved={put}
            />
          </>
        )}
      </PlatformContent>
    </PlatformScreen>
  )
}
