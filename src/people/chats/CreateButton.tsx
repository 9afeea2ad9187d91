import { add, createOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { Button, IconButton } from '../../ui/index.ts'
import { later } from '../../ui/later.tsx'

const CreateSheet = later(async () => (await import('./CreateSheet.tsx')).CreateSheet)

type Props = {
  /** Bots and channels too, where they are there. */
  cloud?: boolean
  /** Where there is room for its name. */
  labelled?: boolean
}

/** Opens the choice of what can be begun. */
export function CreateButton({ cloud = false, labelled = false }: Props) {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const label = t('aiRoom.menuTitle')
  const open = () => setIsOpen(true)
  return (
    <>
      {labelled ? (
        <Button icon={add} onPress={open}>
          {label}
        </Button>
      ) : (
        <IconButton icon={createOutline} label={label} onPress={open} />
      )}
      <CreateSheet visible={isOpen} cloud={cloud} onClose={() => setIsOpen(false)} />
    </>
  )
}
