const LONGEST = 80
/** Blanks of every kind, and signs that draw nothing: a name made of them can't be seen or pressed. */
const VISIBLE = /[^\s\p{Cc}\p{Z}\p{Default_Ignorable_Code_Point}\u2800]/u

export function checkedGroupTitle(typed: string): string {
  const title = typed.trim()
  if (!VISIBLE.test(title) || title.length > LONGEST)
    throw new Error('Название должно содержать от 1 до 80 символов')
  return title
}
