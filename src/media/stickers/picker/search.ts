/*
 * Filters sticker packs by a typed query in several languages. Query, titles and sticker texts all
 * pass through the same folding of case and accents, so they can be compared directly. A query
 * matches as a piece of text, or through a synonym group that leads from a foreign word or emoji
 * to English words.
 */
import type { StickerPack } from '../catalogue/index.ts'

/** What people type in other languages, and the English words that it finds. */
const synonyms = [
  ['hello hi wave greet', 'привет привіт здравствуйте вітаю hallo ciao hola bonjour czesc olá merhaba 👋'],
  ['love heart hug kiss', 'любовь люблю любовь кохання обійми liebe amore amor amour milosc ask ❤️ 🥰 😘'],
  [
    'laugh funny lol happy joy',
    'смех смешно радость сміх смішно радість lachen lustig ridere reir rire smiech rir gulmek 😂 😆',
  ],
  ['sad cry tears', 'грустно слезы плач сумно сльози traurig piangere triste pleurer placz aglamak 😢 😭'],
  ['angry rage mad', 'злюсь злость сердитий злість wut arrabbiato enfado colere zlosc raiva ofke 😡'],
  [
    'thanks thank grateful',
    'спасибо дякую danke grazie gracias merci dziekuje obrigado obrigada tesekkur 🙏',
  ],
  ['bye goodbye later', 'пока прощай бувай tschuss arrivederci adios revoir zegnaj adeus hoscakal 👋'],
  [
    'sleep sleepy night tired',
    'спать сон ночь устал ніч спати втома schlafen notte dormir nuit spac uyku 😴',
  ],
  [
    'party birthday dance celebrate',
    'праздник танцы свято день народження geburtstag compleanno fiesta fete urodziny festa parti 🎉 🎂',
  ],
  ['yes okay ok agree thumbs', 'да так согласен згоден einverstanden si oui zgoda sim evet 👍'],
  ['no nope not', 'нет ні не согласен nein non nao hayir 👎'],
  ['food hungry eat snack', 'еда голод їжа голодний essen cibo comida nourriture jedzenie yemek 🍕'],
] as const

/** Letter case and accents make no difference. */
const plain = (text: string) =>
  text
    .toLocaleLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .trim()

/**
 * Built once, on load. The words include the English ones, so "hi" also leads to "hello", and they
 * are folded like the query, or "olá" would never equal "ola".
 */
const meanings = synonyms.map(([english, others]) => ({
  english: english.split(' '),
  words: plain(`${english} ${others}`).split(/\s+/),
}))

/** The packs with only what matches; a pack whose title does keeps everything. */
export function filterStickerPacks<Pack extends Pick<StickerPack, 'title' | 'stickers'>>(
  packs: readonly Pack[],
  query: string,
): readonly Pack[] {
  const wanted = plain(query)
  if (!wanted) return packs
  // A word may stand in several groups, and their meanings add up: "согласен" brings the English
  // words for both yes and no.
  const meant = new Set(meanings.flatMap(({ english, words }) => (words.includes(wanted) ? english : [])))
  const found = packs.map((pack) => {
    if (plain(pack.title).includes(wanted)) return pack
    const stickers = pack.stickers.filter(({ name, keywords, emoji }) => {
      const words = plain(`${name} ${keywords} ${emoji}`)
      // Typed text may match inside a word, but a synonym has to be a whole one: otherwise "hi"
      // meant by "привет" would find "Chin". Splitting at punctuation turns "hi!" into "hi".
      return words.includes(wanted) || words.split(/[^\p{L}\p{N}]+/u).some((word) => meant.has(word))
    })
    // A copy, so that the caller's pack keeps all its stickers.
    return { ...pack, stickers }
  })
  return found.filter(({ stickers }) => stickers.length > 0)
}
