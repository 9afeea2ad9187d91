/*
 * Shows a model's name under its provider, with the provider's mark and colour.
 */
import type { CSSProperties } from 'react'
import css from './ModelBrandChip.module.css'

type Brand = { mark: string; color: string; name: string }

const brands: Readonly<Record<string, Brand>> = {
  openai: { mark: '◎', color: '#10A37F', name: 'OpenAI' },
  anthropic: { mark: 'A', color: '#D97757', name: 'Anthropic' },
  google: { mark: '✦', color: '#4285F4', name: 'Google' },
  runway: { mark: 'R', color: '#7C3AED', name: 'Runway' },
  deepseek: { mark: 'DS', color: '#4D6BFE', name: 'DeepSeek' },
  minimax: { mark: 'MM', color: '#8B5CF6', name: 'MiniMax' },
}

/**
 * An unlisted provider is still shown: 'acme' gets the mark 'AC', the primary colour and its id as
 * name. `Object.hasOwn` keeps an id like 'constructor' from finding something inherited.
 */
const brandOf = (id: string): Brand =>
  Object.hasOwn(brands, id)
    ? brands[id]
    : { mark: id.slice(0, 2).toUpperCase(), color: 'var(--primary)', name: id }

export function ModelBrandChip({ providerId, modelName }: { providerId: string; modelName: string }) {
  const { mark, color, name } = brandOf(providerId)
  // The cast is there because React's style type doesn't know custom properties such as `--brand`.
  return (
    <span className={css.chip} style={{ '--brand': color } as CSSProperties}>
      <i aria-hidden>{mark}</i>
      <span>
        <b>{name}</b>
        <small className={css.model}>{modelName}</small>
      </span>
    </span>
  )
}
