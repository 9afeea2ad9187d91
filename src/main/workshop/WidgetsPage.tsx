/*
 * Lays out the shared widgets on one board: some frozen in a given state with handlers that do
 * nothing, others live and driven by local state. The page itself holds no state; each live
 * section keeps its own, so trying one doesn't disturb the rest. Sheets, alerts and the toast are
 * opened from the Live section, which also guards leaving the page while text is unsaved. The
 * action lists are shared between the frozen card and the live sheets.
 */
import { codeSlashOutline, megaphoneOutline, peopleOutline, trashOutline } from 'ionicons/icons'
import { useEffect, useRef, useState } from 'react'
import { LinkPreviews } from '../../accounts/screens/settings/LinkPreviews.tsx'
import { languageOptions } from '../../i18n/index.ts'
import { useLeaveGuard, useRouter } from '../../page/navigation/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { AlertCard } from '../../ui/alert/AlertCard.tsx'
import {
  AppSwitch,
  Avatar,
  Button,
  discColor,
  TextField,
  Toast,
  useAppAlert,
  type ToastHandle,
} from '../../ui/index.ts'
import { ConfirmSheet, SecureActionSheet, TextEditorSheet, type SheetAction } from '../../ui/sheets/index.ts'
import { ActionCard } from '../../ui/sheets/SecureActionSheet.tsx'
import { DesktopEmptyMessenger } from '../workspace/DesktopEmptyMessenger.tsx'
import { forceStates } from './forcedStates.ts'
import css from './WidgetsPage.module.css'

const nothing = () => {}
/**
 * The caption for each button look. The keys must match the looks listed in `Buttons`, which reads
 * the caption by look.
 */
const looks = { primary: 'Войти', muted: 'Позже', destroy: 'Стереть', plain: 'Ещё' } as const
/**
 * Class names that mark a button as hovered, pressed or focused without a pointer or keyboard.
 * `Buttons` takes its captions from the keys and its classes from the values, so a state added
 * here appears in both.
 */
const states = { rest: '', hover: 'is-hover', pressed: 'is-active', focus: 'is-focus-visible' }

/** Every widget in every state, to look at and to try. */
export default function WidgetsPage() {
  // Runs once after the page is mounted. The function is passed directly, so whatever it returns
  // is what React treats as the cleanup.
  useEffect(forceStates, [])
  // The alert and the action card are drawn here directly as cards, without the overlay that
  // normally opens them, so they can be looked at side by side with everything else.
  return (
    <div className={css.page}>
      <div className={css.board}>
        <section className={`${css.tile} ${css.veil} ${css.ten}`}>
          <h2>Alert</h2>
          <AlertCard
            alert={{
              title: 'Выйти из профиля?',
              message:
                'Переписка останется на других ваших устройствах. Чтобы вернуться сюда, понадобится пароль профиля.',
              buttons: [
                { text: 'Отмена', style: 'cancel' },
                { text: 'Выйти', style: 'destructive' },
              ],
            }}
            onPress={nothing}
          />
        </section>
        <Live />
        <Small />
        <section className={`${css.tile} ${css.veil}`}>
          <h2>Action sheet</h2>
          <ActionCard
            title="Создать"
            subtitle="Выберите формат нового общения"
            actions={createActions}
            onClose={nothing}
          />
        </section>
        <Buttons />
        <Fields />
        <section className={`${css.tile} ${css.frame}`}>
          <DesktopEmptyMessenger panel="chats" loading={false} />
        </section>
      </div>
    </div>
  )
}

/**
 * Declared below the component that uses it, which works because the component reads it only when
 * rendering, after the module has been evaluated. The order counts: `rowActions` picks entries by
 * index.
 */
const createActions: SheetAction[] = [
  {
    id: 'bot',
    title: 'Создать бота',
    detail: 'Мастер ботов Talvek',
    icon: codeSlashOutline,
    onPress: nothing,
  },
  {
    id: 'channel',
    title: 'Создать канал',
    detail: 'Публикации для подписчиков',
    icon: megaphoneOutline,
    onPress: nothing,
  },
  {
    id: 'group',
    title: 'Создать группу',
    detail: 'Обычная защищённая группа с участниками',
    icon: peopleOutline,
    onPress: nothing,
  },
]

/**
 * The first two are copies of the group action (index 2) and the channel action (index 1) with a
 * new id and title; icon, detail and handler are inherited. Reordering `createActions` would
 * change which ones they get. Together the three show a featured, a plain and a dangerous row.
 */
const rowActions: SheetAction[] = [
  { ...createActions[2], id: 'featured', title: 'Пригласить', featured: true },
  { ...createActions[1], id: 'plain', title: 'Переименовать' },
  { id: 'delete', title: 'Удалить чат', icon: trashOutline, tone: 'danger', onPress: nothing },
]

/**
 * One value for all overlays, so two of them can't be open at once. 'busy' is the confirm sheet
 * while it works, 'files' is the editor with extra content, and undefined means that nothing is
 * open.
 */
type Opened = 'card' | 'sheet' | 'confirm' | 'busy' | 'editor' | 'files' | undefined

/** What opens over the page: to be tried with mouse, keyboard and drag. */
function Live() {
  const { theme, language, setTheme, setLanguage } = usePreferences()
  const { showAlert } = useAppAlert()
  const [opened, setOpened] = useState<Opened>()
  // Kept outside the editor, so the text survives closing it and is there for the leave guard and
  // for the next opening.
  const [text, setText] = useState('')
  // A visible trace of the sheet's callbacks: 'shown' after opening, then 'shown, gone' after
  // closing. Opening again starts it afresh.
  const [moments, setMoments] = useState('')
  // The toast is shown by calling its handle, not through state; the ref is null until it is
  // mounted, hence the `?.` at the call.
  const toast = useRef<ToastHandle>(null)
  const close = () => setOpened(undefined)
  const router = useRouter()

  // Answers whether the page may be left. With no text it agrees at once; otherwise the answer is
  // a promise that waits for the alert. Type "abc" and press Leave: the cancel button resolves to
  // false and the page stays, the destructive one resolves to true.
  useLeaveGuard(() => {
    if (!text) return true
    return new Promise((resolve) =>
      showAlert('Уйти?', 'Текст не сохранён.', [
        { text: 'Остаться', style: 'cancel', onPress: () => resolve(false) },
        { text: 'Уйти', style: 'destructive', onPress: () => resolve(true) },
      ]),
    )
  })

  // The sheets are always rendered and told by `visible` whether to show, so they stay mounted
  // while closing. The action card and the action sheet are the same component, once with
  // `desktopCentered` and once without.
  return (
    <section className={`${css.tile} ${css.nine}`}>
      <h2>Live</h2>
      <div className={css.live}>
        <Button look="muted" onPress={() => void setTheme(theme === 'dark' ? 'light' : 'dark')}>
          {theme}
        </Button>
        <select
          aria-label="Language"
          value={language}
          onChange={(event) => {
            // The select gives back a plain string. Looking it up in the options yields a code of
            // the right type, and a value that isn't among them is ignored.
            const option = languageOptions.find(({ code }) => code === event.target.value)
            if (option) void setLanguage(option.code)
          }}
        >
          {languageOptions.map(({ code, nativeName }) => (
            <option key={code} value={code}>
              {nativeName}
            </option>
          ))}
        </select>
        <Button look="muted" onPress={() => showAlert('Готово', 'Изменения сохранены.')}>
          Alert
        </Button>
        <Button
          look="muted"
          onPress={() =>
            showAlert('Три ответа', undefined, [{ text: 'Раз' }, { text: 'Два' }, { text: 'Три' }])
          }
        >
          Three buttons
        </Button>
        <Button look="muted" onPress={() => setOpened('card')}>
          Action card
        </Button>
        <Button look="muted" onPress={() => setOpened('sheet')}>
          Action sheet
        </Button>
        <Button look="muted" onPress={() => setOpened('confirm')}>
          Confirm
        </Button>
        <Button look="muted" onPress={() => setOpened('busy')}>
          Busy
        </Button>
        <Button look="muted" onPress={() => setOpened('editor')}>
          Editor
        </Button>
        <Button look="muted" onPress={() => setOpened('files')}>
          Tall editor
        </Button>
        <Button look="muted" onPress={() => toast.current?.show('Скопировано в буфер')}>
          Toast
        </Button>
        <Button look="muted" onPress={router.back}>
          Leave
        </Button>
      </div>
      <output>{moments}</output>
      <Toast ref={toast} placement="bottom" />

      <SecureActionSheet
        desktopCentered
        visible={opened === 'card'}
        title="Создать"
        subtitle="Выберите формат нового общения"
        actions={createActions}
        onClose={close}
      />
      <SecureActionSheet
        visible={opened === 'sheet'}
        title="Книжный клуб"
        subtitle="Действия с чатом"
        actions={rowActions}
        onClose={close}
        onShown={() => setMoments('shown')}
        onGone={() => setMoments((before) => `${before}, gone`)}
      />
      <ConfirmSheet
        visible={opened === 'confirm' || opened === 'busy'}
        busy={opened === 'busy'}
        title="Удалить чат?"
        message="Переписка исчезнет у всех участников."
        confirmLabel="Удалить"
        onClose={close}
        onConfirm={() => {
          // The sheet is visible for both 'confirm' and 'busy', so this step leaves it open and
          // only switches it to its busy look.
          setOpened('busy')
          // Stands for the work being confirmed: after 1.5 seconds the sheet closes.
          setTimeout(close, 1500)
        }}
      />
      <TextEditorSheet
        visible={opened === 'editor' || opened === 'files'}
        title="Новое название"
        description="Его увидят все участники"
        placeholder="Название группы"
        submitLabel="Сохранить"
        maxLength={80}
        value={text}
        onChangeText={setText}
        onClose={close}
        onSubmit={close}
      >
        {opened === 'files' && <p>Ещё содержимое</p>}
      </TextEditorSheet>
    </section>
  )
}

/**
 * Avatars come in three sizes, each with a coloured disc and a second one beside it that is online
 * only above 28, so at 46 and 40.
 */
function Small() {
  // One state drives two switches that are always opposite. The second shows `!on` and inverts
  // what it reports: turning it on calls `setOn(false)`, which turns the first off.
  const [on, setOn] = useState(true)
  return (
    <section className={`${css.tile} ${css.five}`}>
      <h2>Avatars</h2>
      <div className={css.sizes}>
        {[46, 40, 28].map((size) => [
          <Avatar key={`${size} a`} size={size} label="Редакция" backgroundColor={discColor(`${size}`)} />,
          <Avatar key={`${size} b`} size={size} label="Марина" online={size > 28} />,
          <span key={size}>{size}</span>,
        ])}
      </div>
      <h2>Switch</h2>
      <div className={css.switches}>
        <AppSwitch value={on} onValueChange={setOn} accessibilityLabel="Один" />
        <AppSwitch value={!on} onValueChange={(value) => setOn(!value)} accessibilityLabel="Другой" />
        <AppSwitch value disabled onValueChange={nothing} accessibilityLabel="Включён навсегда" />
        <AppSwitch value={false} disabled onValueChange={nothing} accessibilityLabel="Выключен навсегда" />
      </div>
    </section>
  )
}

/**
 * Six captions, the four keys of `states` plus 'off' and 'busy', are followed by six buttons for
 * each of the four looks. The buttons of a look must come in the order of the captions, or a state
 * would stand under the wrong name.
 */
function Buttons() {
  return (
    <section className={css.tile}>
      <h2>Buttons</h2>
      <div className={css.states}>
        {[...Object.keys(states), 'off', 'busy'].map((state) => (
          <span key={state}>{state}</span>
        ))}
        {(['primary', 'muted', 'destroy', 'plain'] as const).map((look) => [
          ...Object.entries(states).map(([state, className]) => (
            <Button key={`${look} ${state}`} look={look} className={className}>
              {looks[look]}
            </Button>
          )),
          <Button key={`${look} off`} look={look} disabled>
            {looks[look]}
          </Button>,
          <Button key={`${look} busy`} look={look} busy>
            {looks[look]}
          </Button>,
        ])}
      </div>
      <h2>Settings</h2>
      <LinkPreviews />
    </section>
  )
}

/**
 * Shows a field that can be typed in, one already filled, one with an error and one disabled.
 */
function Fields() {
  // Only the login field is connected to state; the others get a constant value and a handler that
  // ignores typing, which keeps their state fixed.
  const [login, setLogin] = useState('')
  return (
    <section className={`${css.tile} ${css.whole}`}>
      <h2>Text fields</h2>
      <div className={css.fields}>
        <TextField
          label="Логин"
          placeholder="например: user1965"
          hint="Латинские буквы и цифры"
          value={login}
          onChangeText={setLogin}
        />
        <TextField label="Ваше имя" hint="Так вас увидят собеседники" value="Анна" onChangeText={nothing} />
        <TextField
          label="Пароль"
          type="password"
          value="00000000"
          error="Пароль не подошёл"
          onChangeText={nothing}
        />
        <TextField
          label="Телефон"
          value="+7 900 000-00-00"
          hint="Привязан к профилю"
          disabled
          onChangeText={nothing}
        />
      </div>
    </section>
  )
}
