const states = ['hover', 'active', 'focus-visible', 'focus'] as const

/**
 * Lets a class stand for what a pointer or the keyboard would do: `is-hover` looks like `:hover`. The rules are the
 * widgets' own, so the page can't show a state that the application doesn't have.
 */
export function forceStates(): () => void {
  const sheet = new CSSStyleSheet()
  for (const { cssRules } of document.styleSheets)
    for (const rule of styleRules(cssRules)) {
      const selector = states.reduce(
        (text, state) => text.replaceAll(new RegExp(`:${state}(?![-\\w])`, 'g'), `.is-${state}`),
        rule.selectorText,
      )
      if (selector !== rule.selectorText && !selector.includes('::-webkit'))
        sheet.insertRule(`${selector} { ${rule.style.cssText} }`, sheet.cssRules.length)
    }
  document.adoptedStyleSheets.push(sheet)
  return () => {
    document.adoptedStyleSheets = document.adoptedStyleSheets.filter((other) => other !== sheet)
  }
}

function* styleRules(rules: CSSRuleList): Generator<CSSStyleRule> {
  for (const rule of rules) {
    if (rule instanceof CSSStyleRule) yield rule
    else if (rule instanceof CSSLayerBlockRule) yield* styleRules(rule.cssRules)
  }
}
