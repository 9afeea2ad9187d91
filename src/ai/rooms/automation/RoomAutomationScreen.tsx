/*
 * Reads a room's automation and shows one of three things: the state of the reading while there is
 * no value, a way into the chat when there is no workflow, or the plan with an editor for its
 * trigger. Plan holds unsaved changes apart from the trigger it was given, and TriggerCard edits
 * them as one whole form. Saving turns the form into a trigger, writes it, reads the automation
 * again and hands the result to reading.show.
 */
import { chatbubbleEllipsesOutline, gitBranchOutline, shieldCheckmarkOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useConversation } from '../../../messaging/index.ts'
import { openChat, useRouter } from '../../../page/navigation/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { useAppAlert } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { RoomWorkflow } from '../../data/index.ts'
import {
  AppChip,
  Chips,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PlatformState,
  PrimaryButton,
  SectionTitle,
  StillReading,
  SurfaceCard,
  useReading,
} from '../../kit/index.ts'
import { useRoomId } from '../useRoomId.ts'
import { type Automation, readAutomation } from './automation.ts'
import { PlanSteps } from './PlanSteps.tsx'
import css from './RoomAutomationScreen.module.css'
import { ServiceRows } from './ServiceRows.tsx'
import { canSave, formFrom, triggerFrom, type TriggerForm } from './trigger.ts'
import { TriggerCard } from './TriggerCard.tsx'
import { wordsIn } from './words.ts'

/** What the agents of a room do by themselves, and when. */
export function RoomAutomationScreen() {
  const words = wordsIn(useTranslation().language)
  const { platform } = useAi()
  const roomId = useRoomId()
  const reading = useReading(() => readAutomation(platform, roomId))
  const { value: automation } = reading

  return (
    <PlatformScreen>
      <PlatformHeader title={words.title} subtitle={words.subtitle} />
      {!automation ? (
        <StillReading reading={reading} />
      ) : automation.workflow ? (
        <PlatformContent>
          <Plan
            roomId={roomId}
            automation={automation}
            workflow={automation.workflow}
            onSaved={reading.show}
          />
        </PlatformContent>
      ) : (
        <NoPlan roomId={roomId} />
      )}
    </PlatformScreen>
  )
}

/**
 * Stands in for Plan when the automation was read but holds no workflow; its one action opens this
 * room's chat.
 */
function NoPlan({ roomId }: { roomId: string }) {
  const words = wordsIn(useTranslation().language)
  const router = useRouter()
  return (
    <PlatformState
      icon={gitBranchOutline}
      title={words.noWorkflow}
      description={words.noWorkflowHint}
      actionLabel={words.openChat}
      onAction={() => openChat(router, roomId)}
    />
  )
}

type Props = {
  roomId: string
  automation: Automation
  workflow: RoomWorkflow
  /**
   * Gets the automation as read again after a save, not the form that was sent.
   */
  onSaved: (automation: Automation) => void
}

function Plan({ roomId, automation, workflow, onSaved }: Props) {
  const words = wordsIn(useTranslation().language)
  const router = useRouter()
  const { platform } = useAi()
  const { showAlert } = useAppAlert()
  const chat = useConversation(roomId)
  // Either right is enough. While no conversation is found, chat is undefined and this is false,
  // so the controls stay locked.
  const canManage = !!(chat?.canManageAiProject || chat?.canManageMembers)
  const { trigger, steps } = workflow
  /** What somebody has changed and not saved yet; a look at another screen doesn't cost it. */
  const [edited, setEdited] = useState<TriggerForm>()
  const [isSaving, setIsSaving] = useState(false)
  // Until something is changed the form is derived from the trigger on each render, so a newly
  // read trigger shows at once. After the first change the whole edited form wins, and later
  // triggers don't alter it.
  const form = edited ?? formFrom(trigger)
  // The trigger's own keys count if there is at least one; an empty list is treated like a missing
  // one. Otherwise the steps' keys are joined without repeats: steps with [a, b] and [b, c] give
  // a, b, c.
  const allowed = trigger.authorizedToolKeys?.length
    ? trigger.authorizedToolKeys
    : [...new Set(steps.flatMap(({ toolKeys }) => toolKeys))]

  async function save() {
    let wanted
    try {
      // Throws for dates that can't be used. It has its own try, ahead of setIsSaving(true), so
      // that returning early leaves no busy button behind and the warning is about the schedule,
      // not about a failed save.
      wanted = triggerFrom(form, trigger.event)
    } catch {
      return showAlert(words.schedule, words.invalidDate, undefined, { tone: 'warning' })
    }
    setIsSaving(true)
    try {
      await platform.setRoomWorkflowTrigger(roomId, wanted)
      // Waits for the new reading before the edits are dropped; the other way round, the form
      // would fall back to the old trigger for a moment.
      await readAutomation(platform, roomId).then(onSaved, () => {}) // it is saved, whether or not it can be read again
      // Here `edited` is still the form from when save() was called. If the state holds that same
      // object, nothing was changed during the save and it can go; a different object is a later
      // change and stays.
      setEdited((now) => (now === edited ? undefined : now)) // what was changed meanwhile is still to be saved
      showAlert(words.saved, words.savedHint, undefined, { tone: 'success' })
    } catch (error) {
      showAlert(words.saveError, errorText(error, '') || undefined, undefined, { tone: 'danger' })
    }
    // Reached after success and failure alike, as the catch above doesn't throw again.
    setIsSaving(false)
  }

  // Needed only when a save would switch on a trigger that is off. Changing the times of one that
  // is on, or switching it off, goes to save() without a question.
  const ask = () =>
    showAlert(
      words.confirmTitle,
      words.confirmHint,
      [
        { text: words.cancel, style: 'cancel' },
        { text: words.confirm, onPress: () => void save() },
      ],
      { tone: 'warning' },
    )

  return (
    <>
      <SurfaceCard accent>
        <h2 className={css.title}>{workflow.title}</h2>
        {workflow.description && <p>{workflow.description}</p>}
        <p className={css.note}>{words.security}</p>
      </SurfaceCard>
      <SectionTitle>{words.workflow}</SectionTitle>
      <PlanSteps steps={steps} />
      <SectionTitle>{words.services}</SectionTitle>
      <ServiceRows roomId={roomId} automation={automation} steps={steps} canManage={canManage} />
      <SectionTitle>{words.permissions}</SectionTitle>
      {allowed.length ? (
        <Chips>
          {allowed.map((key) => (
            <AppChip key={key} label={key} active={form.enabled} />
          ))}
        </Chips>
      ) : (
        <p className={css.note}>{words.noPermissions}</p>
      )}
      <SectionTitle>{words.mode}</SectionTitle>
      <TriggerCard
        form={form}
        isUntouched={!edited}
        event={trigger.event}
        connections={automation.connections}
        canManage={canManage}
        onChange={setEdited}
      />
      {!canManage && <p className={css.refusal}>{words.managerOnly}</p>}
      <div className={css.button}>
        <PrimaryButton
          icon={shieldCheckmarkOutline}
          label={words.save}
          busy={isSaving}
          disabled={!canManage || !canSave(form, trigger.event)}
          onPress={() => (form.enabled && !trigger.enabled ? ask() : void save())}
        />
        <p className={css.hint}>{words.editHint}</p>
        <PrimaryButton
          secondary
          icon={chatbubbleEllipsesOutline}
          label={words.editInChat}
          onPress={() => openChat(router, roomId)}
        />
      </div>
    </>
  )
}
