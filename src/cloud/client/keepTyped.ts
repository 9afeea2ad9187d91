/** Fields that nobody has touched since `before` say what the service says now; what was typed stays. */
export const keepTyped = <Fields extends object>(typed: Fields, before: Fields, now: Fields): Fields =>
  Object.fromEntries(
    Object.entries(now).map(([name, value]) => {
      const field = name as keyof Fields
      return [name, typed[field] === before[field] ? value : typed[field]]
    }),
  ) as Fields
