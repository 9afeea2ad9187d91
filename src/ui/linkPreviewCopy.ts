type LinkPreviewCopy = {
  setting: string
  hint: string
  open: string
  loading: string
  unavailable: string
}

const copies: Record<string, LinkPreviewCopy> = {
  ru: {
    setting: 'Предпросмотр ссылок',
    hint: 'Для обложек сервис получает адрес ссылки. Текст переписки не передаётся.',
    open: 'Открыть на сайте',
    loading: 'Загрузка обложки…',
    unavailable: 'Предпросмотр недоступен',
  },
  uk: {
    setting: 'Перегляд посилань',
    hint: 'Для обкладинок сервіс отримує адресу посилання. Текст листування не передається.',
    open: 'Відкрити на сайті',
    loading: 'Завантаження обкладинки…',
    unavailable: 'Перегляд недоступний',
  },
  en: {
    setting: 'Link previews',
    hint: 'The preview service receives the link address, never the surrounding chat text.',
    open: 'Open website',
    loading: 'Loading preview…',
    unavailable: 'Preview unavailable',
  },
  de: {
    setting: 'Linkvorschau',
    hint: 'Der Vorschaudienst erhält die Linkadresse, niemals den umgebenden Chattext.',
    open: 'Website öffnen',
    loading: 'Vorschau wird geladen…',
    unavailable: 'Vorschau nicht verfügbar',
  },
  es: {
    setting: 'Vista previa de enlaces',
    hint: 'El servicio recibe la dirección del enlace, nunca el texto de la conversación.',
    open: 'Abrir sitio web',
    loading: 'Cargando vista previa…',
    unavailable: 'Vista previa no disponible',
  },
  fr: {
    setting: 'Aperçu des liens',
    hint: 'Le service reçoit l’adresse du lien, jamais le texte de la conversation.',
    open: 'Ouvrir le site',
    loading: 'Chargement de l’aperçu…',
    unavailable: 'Aperçu indisponible',
  },
  it: {
    setting: 'Anteprima dei link',
    hint: 'Il servizio riceve l’indirizzo del link, mai il testo della conversazione.',
    open: 'Apri il sito',
    loading: 'Caricamento anteprima…',
    unavailable: 'Anteprima non disponibile',
  },
  pl: {
    setting: 'Podgląd linków',
    hint: 'Usługa otrzymuje adres linku, nigdy otaczający go tekst rozmowy.',
    open: 'Otwórz stronę',
    loading: 'Ładowanie podglądu…',
    unavailable: 'Podgląd niedostępny',
  },
  pt: {
    setting: 'Prévia de links',
    hint: 'O serviço recebe o endereço do link, nunca o texto da conversa.',
    open: 'Abrir site',
    loading: 'Carregando prévia…',
    unavailable: 'Prévia indisponível',
  },
  tr: {
    setting: 'Bağlantı önizlemeleri',
    hint: 'Önizleme hizmeti bağlantı adresini alır, sohbet metnini asla almaz.',
    open: 'Web sitesini aç',
    loading: 'Önizleme yükleniyor…',
    unavailable: 'Önizleme kullanılamıyor',
  },
}

/** Texts of the link previews; a regional code has its language's texts, an unknown one the English. */
export function linkPreviewCopy(code: string): LinkPreviewCopy {
  const language = code.split('-')[0]
  return Object.hasOwn(copies, language) ? copies[language] : copies.en
}
