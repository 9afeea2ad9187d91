export type * from './types.ts'
export { fileMimeType, inferMediaMimeType } from './mimeTypes.ts'
export { createMediaService } from './mediaService.ts'
export { FILE_CHUNKS, fileChunkFormat } from './largeFiles/fileChunks.ts'
export { COPY_BYTES, createFileSources, readFileChunks } from './largeFiles/fileSource.ts'
export { newFileUpload } from './largeFiles/fileSealing.ts'
export type { FileUpload } from './largeFiles/fileUpload.ts'
export type { FileDownload } from './largeFiles/fileDownload.ts'
export { createTransferProgresses, type TransferProgresses } from './progress.ts'
export { createDecryptedMedia, type DecryptedMedia } from './decryptedMedia.ts'
export {
  decodeDocumentText,
  documentMimeType,
  documentRefusal,
  readDocumentBytes,
  textDocumentType,
} from './textDocuments.ts'
