/*
 * Shows the saved model endpoints and a form for a new one. Typing goes into one form object,
 * which is checked on each render, trimmed and sent to the platform on save. What comes back is
 * put into the same reading that the list above the form shows, so the new endpoint appears
 * without another request. Success and failure are both told in an alert.
 */
import { lockClosed, shieldCheckmarkOutline } from 'ionicons/icons'
import { type KeyboardEvent, useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { useAppAlert } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { NewProviderConnection } from '../../data/index.ts'
import {
  NoteCard,
  PlatformContent,
  PlatformField,
  PlatformHeader,
  PlatformScreen,
  PrimaryButton,
  SectionTitle,
  SurfaceCard,
  useReading,
} from '../../kit/index.ts'
import { canSaveProvider, emptyForm, providerErrorKey, trimmed } from './connectionForm.ts'
import css from './ProviderConnectionsScreen.module.css'
import { SavedProviders } from './SavedProviders.tsx'

/**
 * An id is a key of the form and a label is the end of a translation key. The rest is spread onto
 * the field after the default placeholder, so displayName, which has none of its own, shows the
 * default and the others override it.
 */
const fields = [
  { id: 'displayName', label: 'providerName' },
  { id: 'baseUrl', label: 'providerUrl', placeholder: 'https://api.example.com/v1', type: 'url' },
  { id: 'modelId', label: 'providerModel', placeholder: 'model-id' },
  {
    id: 'apiKey',
    label: 'providerKey',
    placeholder: 'sk-••••••••',
    type: 'password',
    autoComplete: 'new-password', // the browser must neither offer nor keep one
  },
] as const

/** Model endpoints of one's own. A typed key is in this form alone, until the service has it. */
export function ProviderConnectionsScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { showAlert } = useAppAlert()
  const saved = useReading(platform.listProviderConnections)
  const [form, setForm] = useState(emptyForm)
  const [isBusy, setIsBusy] = useState(false)
  // Guards the button and the Enter key alike; being busy counts as not ready, so a second press
  // can't send the form twice.
  const canSave = canSaveProvider(form) && !isBusy
  // Merges into the latest form rather than the one of this render, so that changes in quick
  // succession don't undo each other.
  const change = (part: Partial<NewProviderConnection>) => setForm((before) => ({ ...before, ...part }))

  async function save() {
    setIsBusy(true)
    try {
      const connection = await platform.createProviderConnection(trimmed(form))
      // The key is dropped as soon as the service has it. The other fields stay, and with an empty
      // key canSave is false until a new one is typed.
      change({ apiKey: '' })
      // Taking out the same id first keeps an endpoint from being listed twice: with a and b
      // shown, a returned a gives b, a.
      saved.change((shown) => [...shown.filter(({ id }) => id !== connection.id), connection])
      showAlert(
        t('aiPlatform.models.providerSaved'),
        t('aiPlatform.models.providerSavedHint'),
        [{ text: t('aiPlatform.open'), onPress: router.back }],
        { tone: 'success' },
      )
    } catch (error) {
      // The form is left as it was, key included, so that a mistake can be mended without typing
      // all again. The error is shown as one of the known reasons, not in its own words.
      showAlert(
        t('aiPlatform.models.providerError'),
        t(`aiPlatform.models.providerErrors.${providerErrorKey(error)}`),
        undefined,
        { tone: 'danger' },
      )
    }
    // Reached after success and failure alike, because the catch above doesn't throw again.
    setIsBusy(false)
  }
  // Listens on the element around the fields, where their key presses bubble up. Enter counts only
  // from an input, not from a button inside a field, and not while an input method is composing,
  // when it merely confirms the characters. The disabled button doesn't stop the keyboard, hence
  // canSave here too.
  function press({ key, target, nativeEvent }: KeyboardEvent) {
    if (key === 'Enter' && target instanceof HTMLInputElement && !nativeEvent.isComposing && canSave)
      void save()
  }

  return (
    <PlatformScreen>
      <PlatformHeader
        title={t('aiPlatform.models.providerTitle')}
        subtitle={t('aiPlatform.models.vaultSubtitle')}
      />
      <PlatformContent>
        <NoteCard accent icon={lockClosed} title={t('aiPlatform.models.vaultTitle')}>
          {t('aiPlatform.models.vaultHint')}
        </NoteCard>
        <SavedProviders saved={saved} />
        <SectionTitle>{t('aiPlatform.models.newProvider')}</SectionTitle>
        <SurfaceCard>
          <div onKeyDown={press}>
            {fields.map(({ id, label, ...input }) => (
              <PlatformField
                key={id}
                placeholder={t('aiPlatform.models.providerNamePlaceholder')}
                {...input}
                autoCapitalize="none"
                autoCorrect="off"
                spellCheck={false}
                data-proposed={form[id] === emptyForm[id] || undefined}
                label={t(`aiPlatform.models.${label}`)}
                value={form[id]}
                readOnly={isBusy}
                onChangeText={(text) => change({ [id]: text })}
              />
            ))}
          </div>
        </SurfaceCard>
        <p className={css.notice}>{t('aiPlatform.models.providerNotice')}</p>
        <PrimaryButton
          icon={shieldCheckmarkOutline}
          label={t('aiPlatform.models.encryptAndSave')}
          busy={isBusy}
          disabled={!canSave}
          onPress={() => void save()}
        />
      </PlatformContent>
    </PlatformScreen>
  )
}
