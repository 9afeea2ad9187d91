/** A messenger with some of its parts replaced or added. A copy would lose its verbs, which it has no list of. */
export const dressed = <Whole extends object, Parts extends object>(messenger: Whole, parts: Parts) =>
  Object.assign(Object.create(messenger) as Whole, parts)
