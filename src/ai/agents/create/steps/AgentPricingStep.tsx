/*
 * Lets the maker of an agent choose how it is priced and, unless it is free, type an amount. The
 * price type lives in the shared draft alone, while the amount is held twice: as raw text here and
 * as a parsed value in the draft. Each keystroke updates both, so the draft follows the field
 * without rewriting what is being typed.
 */
import { useState } from 'react'
import { useTranslation } from '../../../../i18n/index.ts'
import { ChoiceCards, PlatformField, SurfaceCard } from '../../../kit/index.ts'
import { AGENT_PRICE_TYPES, amountFrom } from '../draft.ts'
import css from './steps.module.css'
import type { StepProps } from './step.ts'

export function AgentPricingStep({ maker, state: { draft } }: StepProps) {
  const { t } = useTranslation()
  const { priceType, priceAmount } = draft
  // as it was typed: "12," is on its way to become 12,50
  const [amount, setAmount] = useState(() => priceAmount?.toString() ?? '')

  // Choosing a type edits priceType alone. The typed text belongs to this component and not to the
  // field, so it survives a switch to free and back.
  return (
    <>
      <ChoiceCards
        label={t('aiPlatform.agentCreate.steps.7.title')}
        value={priceType}
        onChange={(type) => maker.edit({ priceType: type })}
        options={AGENT_PRICE_TYPES.map((id) => ({ id, title: t(`aiPlatform.agentCreate.price.${id}`) }))}
      />
      <div className={css.after}>
        {priceType !== 'free' && (
          <PlatformField
            inputMode="decimal"
            label={t('aiPlatform.agentCreate.amount')}
            value={amount}
            onChangeText={(text) => {
              // The field shows this text and not the parsed amount, otherwise a half-typed number
              // would be reformatted under the cursor.
              setAmount(text)
              maker.edit({ priceAmount: amountFrom(text) })
            }}
          />
        )}
        <SurfaceCard>
          <p className={css.note}>{t('aiPlatform.agentCreate.revenuecat')}</p>
        </SurfaceCard>
      </div>
    </>
  )
}
