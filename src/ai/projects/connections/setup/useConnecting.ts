/*
 * Connects a service for the setup screen and tells the person how it went. connect sends the form
 * either as credentials in one call or, for services with a sign-in, through a browser page whose
 * outcome signInOutside waits for. Failures go to tell, which picks the text. Each attempt has its
 * own AbortController, which both cancel and leaving the screen abort.
 */
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from '../../../../i18n/index.ts'
import { useRouter, useScreenParams } from '../../../../page/navigation/index.ts'
import { isUnanswered } from '../../../../service/errors.ts'
import { errorText } from '../../../../ui/errorText.ts'
import { useAi } from '../../../AiProvider.tsx'
import { isAiRunCancelled } from '../../../brain/cancelled.ts'
import { useAlerts } from '../../../kit/index.ts'
import { type ConnectionForm, credentialsIn } from './connectionForm.ts'
import { isSignIn } from './fields.ts'
import { problemIn } from './problems.ts'
import { signInOutside } from './signInOutside.ts'

export function useConnecting(service: string) {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { showAlert } = useAlerts()
  const { projectId = '', roomId, connectionId } = useScreenParams()
  const [isBusy, setIsBusy] = useState(false)
  const [isUnavailable, setIsUnavailable] = useState(false)
  const leaving = useRef<AbortController>(undefined)
  // The cleanup reads the ref only when the screen goes, so it reaches the latest attempt and not
  // the one of the first drawing.
  useEffect(() => () => leaving.current?.abort(), [])

  async function send(form: ConnectionForm, signal: AbortSignal) {
    const { type: connectionType, name, values } = form
    // Spreading an undefined or empty roomId adds nothing, so the key is left out altogether.
    const wanted = { projectId, connectionType, connectionName: name.trim(), ...(roomId && { roomId }) }
    if (!isSignIn(connectionType)) {
      const credentials = credentialsIn(form)
      // With a connectionId an existing connection is meant; without one the key is left out.
      return platform.connectProjectService({ ...wanted, credentials, ...(connectionId && { connectionId }) })
    }
    const { repository = '', projectRef = '' } = values
    const page = await platform.startConnectionSignIn({
      ...wanted,
      resourceHint: connectionType === 'github-repository' ? { repository } : { projectRef },
    })
    return signInOutside(page, {
      signal,
      readOutcome: platform.readConnectionSignIn,
      openPage: (url) => void window.open(url, '_blank', 'noreferrer'),
    })
  }

  function tell(error: unknown, type: string) {
    if (isAiRunCancelled(error)) return
    // Whatever is not an Error has no message to search and ends as 'generic'.
    const found = problemIn(error instanceof Error ? error.message : '')
    // the service may have a sentence where we have none
    const own =
      found === 'generic' && (isUnanswered(error) ? t('aiPlatform.states.errorHint') : sentenceOf(error))
    // A sign-in service that fails without a known code or a sentence of its own counts as not
    // configured. A missing answer does not, since the hint about it already fills own.
    const problem = found === 'generic' && !own && isSignIn(type) ? 'oauthNotConfigured' : found
    // Never set back here: once unavailable, the service stays so until the screen is opened anew.
    if (isSignIn(type) && problem === 'oauthNotConfigured') setIsUnavailable(true)
    showAlert(
      t('aiPlatform.connections.errorTitle'),
      own || t(`aiPlatform.connections.errors.${problem}`),
      undefined,
      { tone: 'danger' },
    )
  }

  async function connect(form: ConnectionForm) {
    setIsBusy(true)
    // An aborted controller cannot be used again, so each attempt gets a fresh one.
    const { signal } = (leaving.current = new AbortController())
    try {
      // The call with credentials does not get the signal and can still succeed after an abort.
      // The alert then comes without the button that leads back, as the person may be on another
      // screen.
      await send(form, signal)
      showAlert(
        t('aiPlatform.connections.connectedTitle'),
        t('aiPlatform.connections.connectedHint', { name: service }),
        signal.aborted ? undefined : [{ text: t('aiPlatform.open'), onPress: router.back }], // from here, not from elsewhere
        { tone: 'success' },
      )
    } catch (error) {
      tell(error, form.type)
    }
    // Reached after success, failure and cancelling alike, because the catch does not throw on.
    setIsBusy(false)
  }

  return { connect, cancel: () => leaving.current?.abort(), isBusy, isUnavailable }
}

/**
 * Only errors that carry a code are asked for a sentence; the others give an empty text, and tell
 * falls back to its own.
 */
const sentenceOf = (error: unknown) => (error instanceof Error && 'code' in error ? errorText(error, '') : '')
