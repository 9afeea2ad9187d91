import type * as russianOfAi from './ru/ai/index.ts'
import type * as russian from './ru/index.ts'

type PluralForm = 'one' | 'few' | 'many' | 'other'
type OwnForm<Key> = Key extends `${string}_${'few' | 'many'}` ? Key : never

/** Russian is the measure for all others; only which plural forms there are is each language's own matter. */
type Measured<Tree> = {
  [Key in keyof Tree as Exclude<Key, OwnForm<Key>>]: Tree[Key] extends string ? string : Measured<Tree[Key]>
} & { [Key in keyof Tree as OwnForm<Key>]?: string }

type Path<Tree> = {
  [Key in keyof Tree & string]: Tree[Key] extends string
    ? Key extends `${infer Base}_${PluralForm}`
      ? Base
      : Key
    : `${Key}.${Path<Tree[Key]>}`
}[keyof Tree & string]

export type Texts = Measured<typeof russian>
export type AiTexts = Measured<typeof russianOfAi>

/** The path of a text, such as `chat.send`; a text with plural forms goes without their endings. */
export type TextKey = Path<typeof russian> | Path<typeof russianOfAi>
