// What a message is made of, as it comes from outside.
import type { CloudButton, CloudMedia, CloudMessageEntity, CloudReplyMarkup } from './contract.ts'
import { flag, id, type Input, invalid, isInput, list, oneOf, text, whole } from './input.ts'

const MOST_ENTITIES = 500
/** Of either the formatting or the buttons: every open chat fetches them again and again. */
const MOST_CHARACTERS = 24_000
const MOST_FILES = 10
const MOST_ROWS = 50
const MOST_IN_A_ROW = 10
const LONGEST_ADDRESS = 2_048

const styles = ['bold', 'italic', 'underline', 'strikethrough', 'code', 'pre', 'link'] as const
const mediaTypes = ['photo', 'video', 'audio', 'voice', 'document'] as const

/** `of`: the text in which they mark their places. */
export function entities(input: Input, of: string): CloudMessageEntity[] {
  if (input['entities'] === undefined) return []
  const read = list(input, 'entities', MOST_ENTITIES).map((entity) => {
    const offset = whole(entity, 'offset', 0, of.length)
    return {
      type: oneOf(entity, 'type', styles),
      offset,
      length: whole(entity, 'length', 0, of.length - offset),
      ...(entity['url'] !== undefined && { url: address(entity) }),
    }
  })
  return light(read)
}

export function media(input: Input): CloudMedia[] {
  const files = list(input, 'media', MOST_FILES)
  if (!files.length) throw invalid('Приложите хотя бы один файл.')
  return files.map((file) => ({ file_id: id(file, 'file_id'), type: oneOf(file, 'type', mediaTypes) }))
}

/** The buttons of a bot's message. An empty one takes them away. */
export function replyMarkup(input: Input): CloudReplyMarkup | undefined {
  const markup = input['reply_markup']
  if (markup === undefined) return undefined
  if (!isInput(markup)) throw invalid()
  return light({
    ...('keyboard' in markup && {
      keyboard: rows(markup, 'keyboard', (button) => ({ text: label(button) })),
    }),
    ...('remove_keyboard' in markup && { remove_keyboard: flag(markup, 'remove_keyboard') }),
    ...('inline_keyboard' in markup && { inline_keyboard: rows(markup, 'inline_keyboard', inlineButton) }),
  })
}

function light<Part>(part: Part): Part {
  if (JSON.stringify(part).length > MOST_CHARACTERS)
    throw invalid('Слишком много оформления или кнопок для одного сообщения.')
  return part
}

function rows<Button>(markup: Input, name: string, read: (button: Input) => Button) {
  const value = markup[name]
  if (!Array.isArray(value) || value.length > MOST_ROWS) throw invalid()
  return value.map((row: unknown) => list({ row }, 'row', MOST_IN_A_ROW).map(read))
}

const inlineButton = (button: Input): CloudButton => ({
  text: label(button),
  ...(button['url'] === undefined
    ? { callback_data: text(button, 'callback_data', 256) }
    : { url: address(button) }),
})

function label(button: Input) {
  const value = text(button, 'text', 256)
  if (!value.trim()) throw invalid('Кнопке нужна надпись.')
  return value
}

/** Others open it with a press: only what a browser shows. */
function address(input: Input) {
  const url = text(input, 'url', LONGEST_ADDRESS)
  if (!/^https?:\/\//i.test(url) || !URL.canParse(url))
    throw invalid('Ссылка начинается с http:// или https://.')
  // https://bank.example@thief.example reads like the bank's
  if (new URL(url).username) throw invalid('В ссылке не может быть имени и пароля.')
  return url
}
