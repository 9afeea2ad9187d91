/*
 * Draws the buttons of a call in one of two sets: speaker, decline and accept while it comes in,
 * and the running controls afterwards. Every press goes to an action of the `state` handed in, and
 * the next state decides how the buttons look, so nothing is remembered here. Apart from accept,
 * all of them are drawn by one shared button, which also chooses the haptics and passes on how
 * many presses came in a row.
 */
import {
  call as handset,
  cameraReverseOutline,
  mic,
  micOff,
  videocam,
  videocamOff,
  volumeHigh,
  volumeMedium,
} from 'ionicons/icons'

import { useTranslation } from '../../i18n/index.ts'
import { hapticConfirm, hapticWarning, HapticPressable, Icon, type IconDrawing } from '../../ui/index.ts'
import type { CallState } from '../types.ts'
import css from './CallControls.module.css'

// Each control has a key of its own: whoever has just pressed "accept" must not find the focus on "end".
export function CallControls({ state }: { state: CallState }) {
  const { t } = useTranslation()
  const { call, phase, muted, speaker, cameraEnabled } = state
  const video = call?.mediaKind === 'video'

  // Used by both sets under the same key, so that the speaker button survives the change from
  // ringing to talking. It is compact only beside the camera buttons.
  const speakerButton = (compact = false) => (
    <CallControlButton
      key="speaker"
      compact={compact}
      active={speaker}
      icon={speaker ? volumeHigh : volumeMedium}
      label={t('call.speaker')}
      onPress={state.toggleSpeaker}
    />
  )

  // An incoming video call gets the same three buttons as an audio call: microphone and camera
  // controls come after accepting.
  if (phase === 'incoming')
    return (
      <div className={css.ringing}>
        {speakerButton()}
        <CallControlButton
          key="decline"
          destructive
          icon={handset}
          label={t('call.decline')}
          onPress={() => void state.declineCall()}
        />
        <HapticPressable
          key="accept"
          className={css.accept}
          hapticFeedback={false}
          onPress={() => {
            // The button's own feedback is switched off above, so that accepting gives just this
            // one.
            hapticConfirm()
            void state.acceptCall()
          }}
        >
          <span>
            <Icon icon={handset} size={31} />
          </span>
          {t('call.accept')}
        </HapticPressable>
      </div>
    )

  // Audio has three controls: microphone, speaker and end. Video adds two for the camera and makes
  // all five compact.
  return (
    <div className={video ? css.five : css.three}>
      <CallControlButton
        key="microphone"
        compact={video}
        active={muted}
        icon={muted ? micOff : mic}
        label={t(muted ? 'call.unmute' : 'call.microphone')}
        onPress={state.toggleMuted}
      />
      {video && (
        <CallControlButton
          key="camera"
          compact
          active={!cameraEnabled}
          icon={cameraEnabled ? videocam : videocamOff}
          label={t(cameraEnabled ? 'call.camera' : 'call.cameraOff')}
          onPress={state.toggleCamera}
        />
      )}
      {video && (
        <CallControlButton
          key="switch"
          compact
          icon={cameraReverseOutline}
          label={t('call.switchCamera')}
          onPress={state.switchCamera}
        />
      )}
      {speakerButton(video)}
      <CallControlButton
        key="end"
        compact={video}
        destructive
        icon={handset}
        label={t('call.end')}
        // It stands where "accept" was: a double press answers, and doesn't hang up again.
        onPress={(presses) => presses < 2 && void state.hangUp()}
      />
    </div>
  )
}

type ButtonProps = {
  icon: IconDrawing
  label: string
  /**
   * Shown as pressed, also to screen readers. For microphone and camera that means switched off:
   * `active` is `muted` for one and `!cameraEnabled` for the other.
   */
  active?: boolean
  /**
   * For decline and end: a larger icon, a look of its own and a warning in place of the usual
   * haptics.
   */
  destructive?: boolean
  compact?: boolean
  /** How many presses came in quick succession; none for a key. */
  onPress: (presses: number) => void
}

function CallControlButton({
  icon,
  label,
  active = false,
  destructive = false,
  compact = false,
  onPress,
}: ButtonProps) {
  // Compact takes 3 off: 30 becomes 27 for a destructive button, and 25 becomes 22 for the others.
  const size = destructive ? 30 : 25
  // Looks that don't apply leave `false` or `undefined` here, which the filter drops before the
  // names are joined.
  const look = [compact ? css.compact : css.control, active && css.active, destructive && css.destructive]
  return (
    <HapticPressable
      className={look.filter(Boolean).join(' ')}
      aria-pressed={active || undefined}
      hapticFeedback={!destructive}
      onPress={({ detail }) => {
        if (destructive) hapticWarning()
        // `detail` of a click is 0 from the keyboard, 1 for a single press and 2 for the second of
        // a double one. "End" acts on 0 and 1 only.
        onPress(detail)
      }}
    >
      <span>
        <Icon icon={icon} size={compact ? size - 3 : size} />
      </span>
      {label}
    </HapticPressable>
  )
}
