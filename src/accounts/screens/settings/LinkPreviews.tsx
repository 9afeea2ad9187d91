/*
 * Shows the switch for link previews, with a title and a hint in the current language. The words
 * come from a table in this module instead of the shared translations, and the language and the
 * setting both come from the preferences. The switch has no state of its own: a press asks the
 * preferences to change, and the new value comes back through the hook.
 */
import type { LanguageCode } from '../../../i18n/index.ts'
import { usePreferences } from '../../../page/preferences/index.ts'
import { AppSwitch } from '../../../ui/index.ts'
import css from './Card.module.css'

// The words of the previews themselves stand in `ui/linkPreviewCopy.ts`, which every start loads.
const copies: Record<LanguageCode, { setting: string; hint: string }> = {
  ru: {
    setting: 'Предпросмотр ссылок',
    hint: 'Для обложек сервис получает адрес ссылки. Текст переписки не передаётся.',
  },
  uk: {
    setting: 'Перегляд посилань',
    hint: 'Для обкладинок сервіс отримує адресу посилання. Текст листування не передається.',
  },
  en: {
    setting: 'Link previews',
    hint: 'The preview service receives the link address, never the surrounding chat text.',
  },
  de: {
    setting: 'Linkvorschau',
    hint: 'Der Vorschaudienst erhält die Linkadresse, niemals den umgebenden Chattext.',
  },
  es: {
    setting: 'Vista previa de enlaces',
    hint: 'El servicio recibe la dirección del enlace, nunca el texto de la conversación.',
  },
  fr: {
    setting: 'Aperçu des liens',
    hint: 'Le service reçoit l’adresse du lien, jamais le texte de la conversation.',
  },
  it: {
    setting: 'Anteprima dei link',
    hint: 'Il servizio riceve l’indirizzo del link, mai il testo della conversazione.',
  },
  pl: { setting: 'Podgląd linków', hint: 'Usługa otrzymuje adres linku, nigdy otaczający go tekst rozmowy.' },
  pt: { setting: 'Prévia de links', hint: 'O serviço recebe o endereço do link, nunca o texto da conversa.' },
  tr: {
    setting: 'Bağlantı önizlemeleri',
    hint: 'Önizleme hizmeti bağlantı adresini alır, sohbet metnini asla almaz.',
  },
}

export function LinkPreviews() {
  const { language, linkPreviews, setLinkPreviews } = usePreferences()
  // The table is a Record over LanguageCode, so a language added there fails to compile until it
  // has words here. With "de" the title is "Linkvorschau", which serves both as the heading and as
  // the accessible name of the switch.
  const { setting, hint } = copies[language]
  // The setter returns a promise that nobody waits for; the empty catch keeps a rejection from
  // surfacing as an unhandled one.
  return (
    <section className={`${css.card} ${css.row}`}>
      <div className={css.text}>
        <h3>{setting}</h3>
        <p>{hint}</p>
      </div>
      <AppSwitch
        value={linkPreviews}
        accessibilityLabel={setting}
        onValueChange={(on) => void setLinkPreviews(on).catch(() => {})}
      />
    </section>
  )
}
