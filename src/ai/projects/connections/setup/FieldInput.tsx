/*
 * Draws one field of a connection form as a text input and, where the field allows files, a chip
 * that fills it from one. Typed text and file text take the same way up through onChangeText, so
 * the form can't tell them apart. The chip stands for a hidden file input, which it clicks.
 */
import { checkmark, documentOutline } from 'ionicons/icons'
import { useRef } from 'react'
import { useTranslation } from '../../../../i18n/index.ts'
import { AppChip, PlatformField } from '../../../kit/index.ts'
import type { ConnectionForm } from './connectionForm.ts'
import { type ConnectionField, providersOf } from './fields.ts'

type Props = {
  field: ConnectionField
  form: ConnectionForm
  readOnly: boolean
  onChangeText: (text: string) => void
}

export function FieldInput({ field, form, readOnly, onChangeText }: Props) {
  const { t } = useTranslation()
  const picker = useRef<HTMLInputElement>(null)
  const { key, label, secret, multiline, file } = field
  // A field not yet filled has no entry, and the input needs a string.
  const value = form.values[key] ?? ''
  const name = t(`aiPlatform.connections.fields.${label}`)
  // What the chosen provider suggests for this field. The input is marked as proposed for as long
  // as its text equals that.
  const proposed = form.provider && providersOf(form.type)[form.provider]?.values[key]

  async function read(chosen: File | undefined) {
    // No chosen file gives undefined and a failed reading an empty string; neither passes the test
    // below, so the field keeps what it had.
    const text = await chosen?.text().catch(() => '')
    // Trimmed for the test alone: the text goes in with its line breaks and spaces.
    if (text?.trim()) onChangeText(text)
  }

  return (
    <div>
      <PlatformField
        {...(multiline && { multiline })}
        {...(secret && !multiline && { type: 'password', autoComplete: 'new-password' })}
        inputMode={key === 'email' ? 'email' : key.endsWith('Port') ? 'numeric' : 'text'}
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        data-proposed={value === proposed || undefined}
        label={name}
        placeholder={name}
        value={value}
        readOnly={readOnly}
        onChangeText={onChangeText}
      />
      {file && (
        <>
          <AppChip
            active={!!value.trim()}
            icon={value.trim() ? checkmark : documentOutline}
            label={t(`aiPlatform.connections.${value.trim() ? 'fileSelected' : 'chooseFile'}`)}
            onPress={() => picker.current?.click()}
          />
          <input
            ref={picker}
            hidden
            type="file"
            accept={file}
            data-proposed
            onChange={({ target }) => {
              // The file has to be taken out before the next line empties the input; the reading
              // then goes on with the file itself.
              void read(target.files?.[0])
              target.value = '' // the same file can be chosen again
            }}
          />
        </>
      )}
    </div>
  )
}
