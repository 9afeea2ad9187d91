import { useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useAi } from '../AiProvider.tsx'
import type { ServerConnection, ServerConnectionInput } from '../data/index.ts'
import { useAlerts } from '../kit/index.ts'
import { type ServerForm, serverIn } from './form/serverForm.ts'

type Needs = {
  projectId: string
  tell: (error: unknown, otherwise: string) => void
  onSaved: (server: ServerConnection) => void
}

/** A server is saved once a person has recognised it by its key. */
export function useSaving({ projectId, tell, onSaved }: Needs) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { showAlert } = useAlerts()
  const [isBusy, setIsBusy] = useState(false)

  async function verify(form: ServerForm) {
    const server = serverIn(form, projectId)
    if (!server) {
      const [title, hint] = [t('serverTerminal.incompleteTitle'), t('serverTerminal.incompleteHint')]
      return showAlert(title, hint, undefined, { tone: 'warning' })
    }
    setIsBusy(true)
    try {
      const { host, port, fingerprint } = await platform.fingerprintServer(server.host, server.port)
      showAlert(
        t('serverTerminal.fingerprintTitle'),
        `${t('serverTerminal.fingerprintHint')}\n\n${host}:${port}\n${fingerprint}`,
        [
          { text: t('common.cancel'), style: 'cancel' },
          {
            text: t('serverTerminal.trustAndSave'),
            onPress: () => void save({ ...server, expectedFingerprint: fingerprint }),
          },
        ],
        { tone: 'warning' },
      )
    } catch (error) {
      tell(error, t('serverTerminal.fingerprintFailed'))
    }
    setIsBusy(false)
  }

  async function save(server: ServerConnectionInput) {
    setIsBusy(true)
    try {
      const saved = await platform.saveServerConnection(server)
      onSaved(saved)
      const hint = t('serverTerminal.savedHint', { name: saved.name })
      showAlert(t('serverTerminal.savedTitle'), hint, undefined, { tone: 'success' })
    } catch (error) {
      tell(error, t('serverTerminal.saveFailed'))
    }
    setIsBusy(false)
  }

  return { isBusy, verify }
}
