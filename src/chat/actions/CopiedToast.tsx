/*
 * Shows a toast whenever the view's count of copies changes.
 */
import { useEffect, useRef } from 'react'

import { i18n } from '../../i18n/index.ts'
import { Toast, type ToastHandle } from '../../ui/index.ts'
import { useChat, useSlice } from '../useChat.ts'

/** Says that a photo is in the clipboard now. */
export function CopiedToast() {
  const { takeOut } = useChat()
  const copies = useSlice(takeOut, (state) => state.copies)
  const toast = useRef<ToastHandle>(null)
  // Starts with the present count, so copies made before mounting aren't announced again.
  const told = useRef(copies)
  useEffect(() => {
    if (copies !== told.current) toast.current!.show(i18n.t('mediaSave.copied'))
    told.current = copies
  }, [copies])
  return <Toast ref={toast} />
}
