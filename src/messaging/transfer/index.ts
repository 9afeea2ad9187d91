export type * from './types.ts'
export { MEDIA_LIMITS, validateAttachment } from './attachmentLimits.ts'
export { fileMimeType, inferMediaMimeType } from './mimeTypes.ts'
export { FILE_CHUNK_BYTES, FILE_MAX_BYTES, fileChunkFormat, validFileSize } from './largeFiles/fileChunks.ts'
export { createMediaService } from './mediaService.ts'
export { COPY_BYTES, createFileSources, readFileChunks } from './largeFiles/fileSource.ts'
export { createFileUploads, newFileUpload, type FileUpload } from './largeFiles/fileUpload.ts'
export { createFileDownloads, type FileDownload } from './largeFiles/fileDownload.ts'
export { createTransferProgresses, type TransferProgresses } from './progress.ts'
export { createDecryptedMedia, type DecryptedMedia } from './decryptedMedia.ts'
export {
  DOCUMENT_MAX_BYTES,
  DocumentAttachmentError,
  documentMimeType,
  readDocumentBytes,
  readDocumentForBrain,
  type BrainDocument,
} from './textDocuments.ts'
