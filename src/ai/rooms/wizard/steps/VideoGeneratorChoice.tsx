/*
 * Lets the user pick a video generator from a fixed list of options. It keeps no state: the picked
 * id goes out through onChange and returns as value.
 */
import { useTranslation } from '../../../../i18n/index.ts'
import { VIDEO_GENERATOR_OPTIONS } from '../../../data/index.ts'
import { ChoiceCards, SectionTitle, SurfaceCard } from '../../../kit/index.ts'
import css from './steps.module.css'

type Props = { value: string; onChange: (id: string) => void }

/** Whoever makes films needs to know with what. */
export function VideoGeneratorChoice({ value, onChange }: Props) {
  const { t } = useTranslation()
  // Used twice, as the visible heading and as the label of the choice cards, so that both say the
  // same.
  const label = t('aiPlatform.room.videoGenerator')
  return (
    <>
      <SectionTitle>{label}</SectionTitle>
      <SurfaceCard accent>
        <p className={css.hint}>{t('aiPlatform.room.videoGeneratorHint')}</p>
        <div className={css.choice}>
          <ChoiceCards
            label={label}
            value={value}
            options={VIDEO_GENERATOR_OPTIONS.map(({ id, name, provider }) => ({
              id,
              title: name,
              hint: provider,
            }))}
            onChange={onChange}
          />
        </div>
      </SurfaceCard>
    </>
  )
}
