/*
 * English wording for publishing to an external social service and for deleting a publication
 * there; both flows move from a hint through a confirmation and a busy text to a result.
 */
import type { AiTexts } from '../../measure.ts'

/**
 * Keep success and accepted apart: the first says the service confirmed the publication, the
 * second only that it took it for processing, so swapping them would promise too much.
 */
export const socialPublish: AiTexts['socialPublish'] = {
  title: 'Publishing',
  prepared: 'Ready for confirmation',
  hint: 'Check the connection and content. Publishing starts only after your confirmation.',
  publish: 'Publish',
  confirmTitle: 'Publish now?',
  confirmMessage: 'The content will be sent to the external social service through the named connection.',
  publishing: 'Publishing…',
  success: 'The service confirmed the publication',
  accepted: 'The service accepted the publication for processing',
  failed: 'Could not publish',
  mediaMissing:
    'The local media from the referenced message is unavailable. Open the attachment and try again.',
  destination: 'Destination',
  testMode: 'Test send',
  deleteTitle: 'Delete publication',
  deleteHint:
    'Check the connection and exact publication. Deletion is permanent and starts only after confirmation.',
  delete: 'Delete',
  deleteConfirmTitle: 'Delete publication?',
  deleteConfirmMessage: 'The publication will be permanently deleted from the external social service.',
  deleting: 'Deleting and verifying…',
  deleted: 'The service confirmed deletion',
  deleteFailed: 'Could not delete the publication',
}
