/*
 * Gives the components below it a way to show alerts, and draws them one at a time in a modal.
 * Alerts enter a queue whose first entry is on screen; closing one drops that entry and brings up
 * the next. `shown` trails the queue, so the card keeps its content after the queue has run empty.
 */
import { createContext, useContext, useMemo, useState, type ReactNode } from 'react'
import { Modal } from '../Modal.tsx'
import { AlertCard } from './AlertCard.tsx'
import {
  enqueueAlert,
  isDismissible,
  type AlertButton,
  type AlertOptions,
  type QueuedAlert,
} from './alertQueue.ts'

type ShowAlert = (title: string, message?: string, buttons?: AlertButton[], options?: AlertOptions) => void

const AlertContext = createContext<{ showAlert: ShowAlert } | null>(null)

export function AppAlertProvider({ children }: { children: ReactNode }) {
  const [queue, setQueue] = useState<readonly QueuedAlert[]>([])
  // The last one stays drawn while the modal fades out.
  const [{ shown, turn }, setShown] = useState<{ shown?: QueuedAlert; turn: number }>({ turn: 0 })
  const [current] = queue
  // Set during render, so React starts over before painting the old card; the comparison ends the
  // loop once both are the same object.
  if (current && current !== shown) setShown({ shown: current, turn: turn + 1 })

  const value = useMemo(
    () => ({
      showAlert: (title: string, message?: string, buttons?: AlertButton[], options?: AlertOptions) =>
        setQueue((waiting) => enqueueAlert(waiting, { title, message, buttons, options })),
    }),
    [],
  )
  const dismiss = () => setQueue((waiting) => waiting.slice(1))

  return (
    <AlertContext value={value}>
      {children}
      <Modal
        visible={!!current}
        role="alertdialog"
        label={shown?.title}
        onRequestClose={() => current && isDismissible(current) && dismiss()}
      >
        {shown && (
          <AlertCard
            key={turn} // the next question must not inherit the focus of an answered one
            alert={shown}
            onPress={(button) => {
              // While the modal fades out the card is still there, but its press no longer counts.
              // Dismissing comes first: an alert that the button's action puts at the front would
              // otherwise be the one sliced off.
              if (!current) return
              dismiss()
              button.onPress?.()
            }}
          />
        )}
      </Modal>
    </AlertContext>
  )
}

export function useAppAlert() {
  const value = useContext(AlertContext)
  if (!value) throw new Error('useAppAlert must be used inside AppAlertProvider')
  return value
}
