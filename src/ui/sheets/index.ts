// Apart from the other widgets: nothing of this is in the first picture.
export { BottomSheet } from './BottomSheet.tsx'
export { ConfirmSheet } from './ConfirmSheet.tsx'
export { DraggableSheet } from './DraggableSheet.tsx'
export { SecureActionSheet, type SheetAction } from './SecureActionSheet.tsx'
export { SheetCancelButton } from './SheetCancelButton.tsx'
export { SheetHeading } from './SheetHeading.tsx'
export { TextEditorSheet } from './TextEditorSheet.tsx'
