import { createOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { IconButton } from '../../ui/index.ts'
import { later } from '../../ui/later.tsx'

const CreateSheet = later(async () => (await import('./CreateSheet.tsx')).CreateSheet)

type Props = {
  /** Bots and channels too, where they are there. */
  cloud?: boolean
}

/** Opens the choice of what can be begun. */
export function CreateButton({ cloud = false }: Props) {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <IconButton icon={createOutline} label={t('aiRoom.menuTitle')} onPress={() => setIsOpen(true)} />
      <CreateSheet visible={isOpen} cloud={cloud} onClose={() => setIsOpen(false)} />
    </>
  )
}
