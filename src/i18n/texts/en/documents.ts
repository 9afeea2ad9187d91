/*
 * English wording for attaching, reading and paging through a text document.
 */
import type { Texts } from '../measure.ts'

/**
 * TXT, CSV and UTF-8 are named in several entries, so a change in accepted formats touches them
 * all. With {{page}} 2 and {{count}} 5, page reads "2 / 5".
 */
export const documents: Texts['documents'] = {
  title: 'Document',
  pickHint: 'TXT or CSV in UTF-8',
  analyzePrompt: 'Read this document and describe its contents.',
  unavailable: 'The original file is unavailable. Attach it again.',
  unsupported: 'Choose a TXT or CSV file for analysis.',
  size: 'Could not read this document. Choose another file.',
  encoding: 'This file is not valid UTF-8 text. Export it as UTF-8 TXT or CSV.',
  reading: 'Reading document…',
  page: '{{page}} / {{count}}',
  previous: 'Previous',
  next: 'Next',
}
