/*
 * Draws the call as a whole card: a header, the people in the middle and the controls below. The
 * middle is a video stage for a video call that has been answered or placed here, and a still
 * picture with name and status for everything else, an incoming video call included. All of it is
 * drawn from the `state` handed in, which the card passes on to the controls and to the functions
 * that choose the words.
 */
import { chevronBack, shieldCheckmark } from 'ionicons/icons'

import { useTranslation } from '../../i18n/index.ts'
import { desktopBridge } from '../../page/storage/index.ts'
import { Mark } from '../../ui/brand/Mark.tsx'
import { Avatar, HapticPressable, Icon } from '../../ui/index.ts'
import type { CallState } from '../types.ts'
import css from './CallCard.module.css'
import { CallControls } from './CallControls.tsx'
import { CallVideoStage } from './video/CallVideoStage.tsx'
import { callKind, callStatus, callTitle } from './words.ts'

type Props = {
  /**
   * Handed in and not read from the provider: while the card fades, its owner keeps giving it the
   * last state it showed.
   */
  state: CallState
  /** A video call on its way into the small panel shows nobody any more. */
  isLeaving: boolean
  /**
   * Run by the back button, which an incoming call doesn't have: that one is first accepted or
   * declined.
   */
  toChat: () => void
}

/**
 * While `isLeaving` is set the stage gets no streams, neither the local one nor the remote ones,
 * but name and status stay.
 */
export function CallCard({ state, isLeaving, toChat }: Props) {
  const { t } = useTranslation()
  const { call, phase, peer, conversation, cameraEnabled, localVideoStreamURL, remoteVideoStreams } = state
  const incoming = phase === 'incoming'
  // A group shows the picture of its conversation, a call between two that of the other person.
  // Either may be missing.
  const avatarUrl = call?.isGroup ? conversation?.avatarUrl : peer?.avatarUrl
  // The streams are keyed by user id, and the conversation's members give each a name and a
  // picture. Somebody who isn't found there is shown under the title of the call, without a
  // picture.
  const remoteStreams = Object.entries(remoteVideoStreams).map(([userId, streamURL]) => {
    const person = conversation?.members.find(({ id }) => id === userId)
    return { streamURL, name: person?.displayName ?? callTitle(state, t), avatarUri: person?.avatarUrl }
  })
  // False as well where there is no desktop bridge, as the optional chain then gives undefined.
  const isMac = desktopBridge()?.platform === 'macos'

  return (
    // It may appear while somebody types: the next space must not press a button.
    <div className={css.card} tabIndex={-1} data-autofocus>
      <header className={isMac ? css.besideButtons : css.top}>
        {!incoming && (
          <HapticPressable className={css.back} aria-label={t('call.backToChat')} onPress={toChat}>
            <Icon icon={chevronBack} size={22} />
          </HapticPressable>
        )}
        <p>
          <Mark className={css.mark} />
          Talvek · {callKind(state, t)}
        </p>
      </header>
      {call?.mediaKind === 'video' && !incoming ? (
        <CallVideoStage
          name={callTitle(state, t)}
          status={callStatus(state, t)}
          avatarUri={avatarUrl}
          cameraEnabled={cameraEnabled}
          localStreamURL={isLeaving ? null : localVideoStreamURL}
          remoteStreams={isLeaving ? [] : remoteStreams}
        />
      ) : (
        <Identity state={state} avatarUrl={avatarUrl} />
      )}
      <CallControls state={state} />
    </div>
  )
}

/**
 * Below the name a group shows how many are in, and a call between two the handle, if there is
 * one. An error changes the look of the status line, whose text comes from `callStatus` either
 * way.
 */
function Identity({ state, avatarUrl }: { state: CallState; avatarUrl: string | undefined }) {
  const { t } = useTranslation()
  const { call, phase, peer, participants, error } = state
  const title = callTitle(state, t)
  // Counts only those who are in now: of four participants with two joined, the card says two.
  const joined = participants.filter(({ status }) => status === 'joined').length
  return (
    <div className={css.identity}>
      <span className={css.ring}>
        <Avatar size={116} label={title} uri={avatarUrl} backgroundColor="var(--blue)" />
      </span>
      <h1>{title}</h1>
      {call?.isGroup && <p className={css.about}>{t('call.participants', { count: joined })}</p>}
      {!call?.isGroup && peer?.handle && <p className={css.about}>@{peer.handle}</p>}
      <p className={error ? css.error : css.status} role={phase === 'active' ? 'timer' : 'status'}>
        {callStatus(state, t)}
      </p>
      <div className={css.encrypted}>
        <Icon icon={shieldCheckmark} size={22} />
        <p>
          <b>{t('call.encryptedTitle')}</b>
          {t(call?.mediaKind === 'video' ? 'call.encryptedVideoHint' : 'call.encryptedHint')}
        </p>
      </div>
    </div>
  )
}
