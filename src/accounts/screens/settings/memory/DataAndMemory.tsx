/*
 * Opens the storage view from a settings row and owns the memory store behind it.
 */
import { serverOutline } from 'ionicons/icons'
import { useState } from 'react'

import { useMessenger } from '../../../../messaging/index.ts'
import card from '../Card.module.css'
import { SettingsRow } from '../SettingsRow.tsx'
import { createMemory } from './memory.ts'
import { MemoryView } from './MemoryView.tsx'

export function DataAndMemory() {
  const { foundation } = useMessenger()
  // The initialiser runs once per mount; a store made on each render would lose the chosen kinds.
  // A missing foundation becomes null, which the store answers with a message.
  const [memory] = useState(() =>
    createMemory({ getLocalCache: async () => (await foundation?.caches.getLocalCache()) ?? null }),
  )
  const [isOpen, setIsOpen] = useState(false)

  function open() {
    // Not awaited: the view opens at once with the last known sizes, and the fresh ones follow.
    void memory.show()
    setIsOpen(true)
  }

  return (
    <section className={card.card}>
      <SettingsRow
        icon={serverOutline}
        title="Данные и память"
        subtitle="Использование памяти и очистка кэша"
        onPress={open}
      />
      <MemoryView memory={memory} visible={isOpen} onClose={() => setIsOpen(false)} />
    </section>
  )
}
