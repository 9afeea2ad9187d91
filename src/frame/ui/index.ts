export { AppAlertProvider, useAppAlert, type ShowAlert } from './alert/AppAlertProvider.tsx'
export type { AlertButton, AlertOptions, AlertTone } from './alert/alertQueue.ts'
export { moveWithArrows } from './arrowKeys.ts'
export { AppSwitch } from './AppSwitch.tsx'
export { Avatar, stableImageCacheKey } from './Avatar.tsx'
export { Button, IconButton } from './Button.tsx'
export { ErrorLine } from './ErrorLine.tsx'
export { hapticConfirm, hapticLongPress, hapticSelection, hapticWarning } from './haptics.ts'
export { HapticPressable, type PressableProps } from './HapticPressable.tsx'
export { Icon, type IconDrawing } from './Icon.tsx'
export { linkPreviewCopy, type LinkPreviewCopy } from './linkPreviewCopy.ts'
export { Modal } from './Modal.tsx'
export { SearchField } from './SearchField.tsx'
export { BottomSheet } from './sheets/BottomSheet.tsx'
export { ConfirmSheet } from './sheets/ConfirmSheet.tsx'
export { shouldDismissSheet } from './sheets/dismissRule.ts'
export { DraggableSheet } from './sheets/DraggableSheet.tsx'
export { SecureActionSheet, type SheetAction } from './sheets/SecureActionSheet.tsx'
export { SheetCancelButton } from './sheets/SheetCancelButton.tsx'
export { TextEditorSheet } from './sheets/TextEditorSheet.tsx'
export { Spinner } from './Spinner.tsx'
export { TextField } from './TextField.tsx'
export {
  colors,
  darkColors,
  discColor,
  getThemeColors,
  lightColors,
  radius,
  spacing,
  type Theme,
  type ThemeColors,
} from './theme/colors.ts'
export { Toast, type ToastHandle } from './Toast.tsx'
export { useWideWindow, WIDE_PX } from './useWideWindow.ts'
