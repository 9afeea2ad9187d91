/*
 * Limits and labels documents, and carries only the name and the chunk record across sealing and
 * receiving.
 */
import { FILE_MAX_BYTES, validFileName, validFileSize } from '../payloads/file.ts'
import type { CarrierRules, OwnFields } from './rules.ts'

const fileFields = ({ fileName, fileChunks }: OwnFields): OwnFields => ({ fileName, fileChunks })

export const document: CarrierRules = {
  maxBytes: FILE_MAX_BYTES,
  label: () => 'Документ',
  line: (_, t) => t('documents.title'),
  // Size alone doesn't decide here: a file without a valid name is refused, however small.
  refusal: ({ fileName, size }) =>
    validFileName(fileName) && validFileSize(size)
      ? undefined
      : 'Не удалось подготовить файл. Выберите его ещё раз.',
  fetchOrder: 2,
  fetchedToForward: true,
  seals: fileFields,
  takes: fileFields,
}
