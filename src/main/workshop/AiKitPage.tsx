// The widgets that all AI screens are made of, on one of them.
import {
  addOutline,
  analyticsOutline,
  cloudOfflineOutline,
  megaphoneOutline,
  peopleOutline,
  searchOutline,
  sparklesOutline,
  trashOutline,
} from 'ionicons/icons'
import { useState } from 'react'
import {
  ActionRow,
  AgentCard,
  AppChip,
  ListingCard,
  ModelBrandChip,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PlatformState,
  PrimaryButton,
  SectionTitle,
  SegmentedControl,
  SurfaceCard,
} from '../../ai/kit/index.ts'
import type { AgentListing } from '../../ai/data/index.ts'
import { AppSwitch } from '../../ui/index.ts'

/**
 * Many kit widgets are given a handler only to be drawn as pressable; this one lets them be
 * pressed without effect.
 */
const nothing = () => {}
/**
 * A text too long for one line in most rows. It is repeated two or three times where a subtitle or
 * description should overflow, so wrapping and truncation can be checked.
 */
const LONG = 'Команда осенней коллекции и все, кто помогает ей с рекламой, письмами и поставками тканей'

/**
 * The first two agents have ids but empty names and descriptions, the third carries its own long
 * texts, so the cards are seen with both kinds of data. The order matters: the last card on the
 * page takes `agents[0]`, and `chosen` starts with that agent's id.
 */
const agents = [
  { id: 'marketing-manager', name: '', description: '', avatar: '🚀', official: true },
  { id: 'analytics-agent', name: '', description: '', avatar: '📈', official: true },
  { id: 'own', name: LONG, description: `${LONG}. ${LONG}.`, avatar: '🧵', official: false },
]

/**
 * A free, official listing with empty title and subtitle. The rating of 4.76 and the 12,345
 * installs have enough digits to show how the card formats them.
 */
const listing: AgentListing = {
  id: 'ruvo-analytics-agent',
  agentTemplateId: 'analytics-agent',
  creatorId: 'ruvo',
  title: '',
  subtitle: '',
  category: 'analytics',
  priceType: 'free',
  rating: 4.76,
  reviewsCount: 96,
  installsCount: 12345,
  supportedModelIds: [],
  requiredConnectionTypes: [],
  status: 'published',
  official: true,
  authorName: 'Talvek',
  avatar: '📈',
}
/**
 * Starts as a copy of the listing above and replaces what makes it a user's own: ids, long texts,
 * a subscription at 9.9 EUR and zero reviews and installs. Category, rating, status and author are
 * inherited, so changing them above changes both cards.
 */
const own: AgentListing = {
  ...listing,
  id: 'own',
  agentTemplateId: 'own',
  creatorId: 'self',
  title: LONG,
  subtitle: `${LONG}. ${LONG}.`,
  avatar: '🧵',
  official: false,
  priceType: 'subscription',
  priceAmount: 9.9,
  currency: 'EUR',
  reviewsCount: 0,
  installsCount: 0,
}

/**
 * Shows the widgets one below another with fixed data. Three pieces of local state keep the
 * segmented control, the compact agent cards and the switch usable; they are independent of one
 * another.
 */
export default function AiKitPage() {
  // Moves only the control itself; the content under it is the same for each segment.
  const [tab, setTab] = useState('ruvo')
  // Compared with the id of each compact card. The ids differ, so exactly one card is selected at
  // a time, and pressing another moves the selection.
  const [chosen, setChosen] = useState('marketing-manager')
  const [isOn, setIsOn] = useState(true)

  // `agents` is mapped twice, first to full cards and then to compact ones. The same ids can be
  // keys in both because React compares keys within each array. The action rows differ on purpose
  // in tone, badge, trailing control and whether they have `onPress`. The error and loading states
  // stand together at the end, outside the padded content, though a real screen would show one at
  // a time.
  return (
    <PlatformScreen>
      <PlatformHeader title="Информация об AI-комнате" subtitle="Общий сценарий этой AI-комнаты" />
      <SegmentedControl
        value={tab}
        onChange={setTab}
        options={[
          { id: 'ruvo', label: 'Агенты Talvek' },
          { id: 'community', label: 'Сообщество' },
          { id: 'mine', label: 'Мои агенты' },
        ]}
      />
      <PlatformContent>
        <SurfaceCard accent>Опишите задачу, и Talvek подберёт команду.</SurfaceCard>
        <SectionTitle action={<AppChip label="Все" />}>Участники и проект</SectionTitle>
        <SurfaceCard style={{ padding: 0, overflow: 'hidden' }}>
          <ActionRow icon={peopleOutline} title="Участники" subtitle="Люди и AI-агенты" onPress={nothing} />
          <ActionRow
            icon={analyticsOutline}
            tone="success"
            title="Google Analytics"
            badge="Подключён"
            subtitle="Трафик и продуктовая аналитика"
          />
          <ActionRow
            icon={megaphoneOutline}
            tone="warning"
            title={LONG}
            badge="Нужно подключить"
            subtitle={`${LONG}. ${LONG}. ${LONG}.`}
            onPress={nothing}
          />
          <ActionRow
            icon={sparklesOutline}
            title="Включена"
            trailing={<AppSwitch value={isOn} onValueChange={setIsOn} accessibilityLabel="Включена" />}
          />
        </SurfaceCard>
        <SectionTitle>Агенты</SectionTitle>
        <div style={{ display: 'grid', gap: 8 }}>
          {agents.map((agent) => (
            <AgentCard key={agent.id} agent={agent} onPress={nothing} />
          ))}
          {agents.map((agent) => (
            <AgentCard
              key={agent.id}
              compact
              agent={agent}
              selected={chosen === agent.id}
              onPress={() => setChosen(agent.id)}
            />
          ))}
          <AgentCard agent={agents[0]} />
        </div>
        <SectionTitle>Маркетплейс</SectionTitle>
        <div style={{ display: 'grid', gap: 8 }}>
          <ListingCard listing={listing} onPress={nothing} />
          <ListingCard listing={own} onPress={nothing} />
        </div>
        <SectionTitle>Модели и метки</SectionTitle>
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
          <ModelBrandChip providerId="openai" modelName="GPT-5.6 Sol" />
          <ModelBrandChip providerId="anthropic" modelName="Claude Sonnet 5" />
          <ModelBrandChip providerId="mistral" modelName="Large" />
          <AppChip active label="Расписание" onPress={nothing} />
          <AppChip label="Событие" icon={searchOutline} onPress={nothing} />
          <AppChip label="Защищено" />
        </div>
        <SectionTitle>Кнопки</SectionTitle>
        <div style={{ display: 'grid', gap: 8 }}>
          <PrimaryButton icon={addOutline} label="Создать AI-агента" onPress={nothing} />
          <PrimaryButton busy label="Создать AI-агента" onPress={nothing} />
          <PrimaryButton disabled label="Продолжить" onPress={nothing} />
          <PrimaryButton secondary icon={sparklesOutline} label="Расширенные настройки" onPress={nothing} />
          <PrimaryButton danger icon={trashOutline} label="Удалить моего агента" onPress={nothing} />
        </div>
      </PlatformContent>
      <PlatformState
        icon={cloudOfflineOutline}
        title="Не удалось загрузить агентов"
        description="Проверьте соединение и повторите ещё раз."
        actionLabel="Повторить"
        onAction={nothing}
      />
      <PlatformState loading icon={sparklesOutline} title="Загружаем" description="Это займёт пару секунд." />
    </PlatformScreen>
  )
}
