/**
 * Holds the link preview's texts for ten languages in one table and picks a set by language code.
 * Each entry must fill all three texts, which the type enforces, so there is no fallback for a
 * single text, only for a whole language.
 */
type LinkPreviewCopy = {
  open: string
  loading: string
  unavailable: string
}

const copies: Record<string, LinkPreviewCopy> = {
  ru: {
    open: 'Открыть на сайте',
    loading: 'Загрузка обложки…',
    unavailable: 'Предпросмотр недоступен',
  },
  uk: {
    open: 'Відкрити на сайті',
    loading: 'Завантаження обкладинки…',
    unavailable: 'Перегляд недоступний',
  },
  en: {
    open: 'Open website',
    loading: 'Loading preview…',
    unavailable: 'Preview unavailable',
  },
  de: {
    open: 'Website öffnen',
    loading: 'Vorschau wird geladen…',
    unavailable: 'Vorschau nicht verfügbar',
  },
  es: {
    open: 'Abrir sitio web',
    loading: 'Cargando vista previa…',
    unavailable: 'Vista previa no disponible',
  },
  fr: {
    open: 'Ouvrir le site',
    loading: 'Chargement de l’aperçu…',
    unavailable: 'Aperçu indisponible',
  },
  it: {
    open: 'Apri il sito',
    loading: 'Caricamento anteprima…',
    unavailable: 'Anteprima non disponibile',
  },
  pl: {
    open: 'Otwórz stronę',
    loading: 'Ładowanie podglądu…',
    unavailable: 'Podgląd niedostępny',
  },
  pt: {
    open: 'Abrir site',
    loading: 'Carregando prévia…',
    unavailable: 'Prévia indisponível',
  },
  tr: {
    open: 'Web sitesini aç',
    loading: 'Önizleme yükleniyor…',
    unavailable: 'Önizleme kullanılamıyor',
  },
}

/** Texts of the link previews; a regional code has its language's texts, an unknown one the English. */
export function linkPreviewCopy(code: string): LinkPreviewCopy {
  // "pt-BR" gives "pt"; a code without a hyphen stays whole. Case is kept, and the table's keys
  // are lower case.
  const language = code.split('-')[0]
  // Only the table's own keys count: a plain lookup of "constructor" would find what objects
  // inherit instead of falling back to English.
  return Object.hasOwn(copies, language) ? copies[language] : copies.en
}
