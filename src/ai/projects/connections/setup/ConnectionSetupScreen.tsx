/*
 * Collects what a service needs to be connected to a project, and starts the connecting. The route
 * gives the type and perhaps some first values; from these comes one form object, which the
 * provider choice and the fields read and replace. The type and the chosen provider decide which
 * fields there are. Both Enter and the footer button hand the form to `connect`, and the state of
 * that attempt locks the inputs, shows the warning and offers to cancel a sign-in.
 */
import { shieldCheckmarkOutline, warningOutline } from 'ionicons/icons'
import { useState } from 'react'
import { isOpenedConnection } from '../../../../../supabase/functions/_brain/rules/connections.ts'
import { useTranslation } from '../../../../i18n/index.ts'
import { useScreenParams } from '../../../../page/navigation/index.ts'
import { CONNECTION_CATALOG } from '../../../data/index.ts'
import {
  connectionIcon,
  localizedConnectionName,
  NoteCard,
  PlatformContent,
  PlatformField,
  PlatformFooter,
  PlatformHeader,
  PlatformScreen,
  PrimaryButton,
  SurfaceCard,
} from '../../../kit/index.ts'
import { beginForm, editField, isComplete } from './connectionForm.ts'
import css from './ConnectionSetupScreen.module.css'
import { FieldInput } from './FieldInput.tsx'
import { fieldsOf, isSignIn } from './fields.ts'
import { ProviderChoice } from './ProviderChoice.tsx'
import { setupHint } from './setupHint.ts'
import { useConnecting } from './useConnecting.ts'

/** What is typed here is in this form alone, until the service has it. */
export function ConnectionSetupScreen() {
  const { t } = useTranslation()
  // A missing type becomes an empty string, so the lookups below still have a string to work with.
  const { connectionType: type = '', initialValues } = useScreenParams()
  // The function makes the form begin once, at the first render; later renders don't overwrite
  // what was typed. Field edits build on the latest state, because the text of a chosen file
  // arrives some time after the choice.
  const [form, setForm] = useState(() => beginForm(type, initialValues))
  // A type that the catalog doesn't have goes by the type itself, so the heading always has a name
  // to start from.
  const known = CONNECTION_CATALOG.find((service) => service.type === type)?.name ?? type
  const service = localizedConnectionName(t, type, known)
  // `isBusy` and `isUnavailable` both block connecting, but differ for the person: the first locks
  // the inputs and, for a sign-in, brings up the cancel button, while the second shows a warning
  // and leaves the inputs open.
  const { connect, cancel, isBusy, isUnavailable } = useConnecting(service)
  // One condition for both ways to connect. Being busy is part of it, so a second Enter can't
  // start another attempt.
  const canConnect = isComplete(form) && !isBusy && !isUnavailable

  return (
    <PlatformScreen>
      <PlatformHeader title={service} subtitle={t('aiPlatform.connections.setupSubtitle')} />
      <PlatformContent>
        <form
          className={css.form}
          onSubmit={(event) => {
            // Keeps the browser from submitting the form itself, which would load the page anew
            // and lose what was typed.
            event.preventDefault()
            // Enter gets here through the hidden submit button. The visible one stands in the
            // footer, outside the form, so it has to call `connect` on its own.
            if (canConnect) void connect(form)
          }}
        >
          <NoteCard
            accent
            icon={connectionIcon(type)}
            title={t('aiPlatform.connections.setupTitle', { name: service })}
          >
            {t(`aiPlatform.connections.${setupHint(form)}`)}
          </NoteCard>
          {!isOpenedConnection(type) && (
            <NoteCard icon={warningOutline} tone="warning">
              {t('aiPlatform.connections.notOpenedYet')}
            </NoteCard>
          )}
          <PlatformField
            autoFocus
            maxLength={80}
            autoCapitalize="sentences"
            label={t('aiPlatform.connections.connectionName')}
            placeholder={t('aiPlatform.connections.connectionNamePlaceholder')}
            value={form.name}
            readOnly={isBusy}
            onChangeText={(name) => setForm({ ...form, name })}
          />
          <ProviderChoice form={form} disabled={isBusy} onChange={setForm} />
          {isSignIn(type) && (
            <SurfaceCard>
              <div className={css.steps}>
                <h2>{t('aiPlatform.connections.oauthTitle')}</h2>
                <p>
                  {t(
                    type === 'github-repository'
                      ? 'aiPlatform.connections.oauthGithubSteps'
                      : 'aiPlatform.connections.oauthSupabaseSteps',
                  )}
                </p>
              </div>
            </SurfaceCard>
          )}
          {isUnavailable && (
            <NoteCard icon={warningOutline} tone="warning">
              {t('aiPlatform.connections.errors.oauthNotConfigured')}
            </NoteCard>
          )}
          {fieldsOf(type, form.provider).map((field) => (
            <FieldInput
              key={field.key}
              field={field}
              form={form}
              readOnly={isBusy}
              onChangeText={(text) => setForm((before) => editField(before, field.key, text))}
            />
          ))}
          <p className={css.security}>{t('aiPlatform.connections.securityHint')}</p>
          <button type="submit" hidden />
        </form>
      </PlatformContent>
      <PlatformFooter>
        <div className={css.buttons}>
          <PrimaryButton
            icon={shieldCheckmarkOutline}
            label={t(`aiPlatform.connections.${isSignIn(type) ? 'authorize' : 'connectAndCheck'}`)}
            disabled={!canConnect}
            busy={isBusy}
            onPress={() => void connect(form)}
          />
          {isBusy && isSignIn(type) && (
            <PrimaryButton secondary label={t('aiPlatform.cancel')} onPress={cancel} />
          )}
        </div>
      </PlatformFooter>
    </PlatformScreen>
  )
}
