import type { AttachmentKind } from '../types.ts'

/** A file that is read piece by piece and never held whole. */
export type FileSource = {
  readonly size: number
  read(offset: number, length: number): Promise<Uint8Array<ArrayBuffer>>
  close(): void
}
/** Opens `blob:` and `ruvo-media:` addresses. */
export type OpenFileSource = (url: string) => Promise<FileSource>

/** How far the upload of a chunked document has come; kept between attempts. */
export type FileUploadState = {
  nonce: string
  aad: string
  /** The next chunk to upload. */
  next: number
  /** The digest of that chunk, once it may have been sealed: nothing else may ever be sealed in its place. */
  sealing?: string
  path?: string
  uploaded?: boolean
}

export type TransferProgress = { direction: 'upload' | 'download'; fraction: number }

export type MediaUploadPlan = { path: string; uploadUrls: string[]; chunkSize?: number }
export type MediaDownload = { path: string; urls: string[]; byteSize: number }

export type MediaService = {
  fileAttachmentsAvailable(): Promise<boolean>
  documentAttachmentsAvailable(): Promise<boolean>
  prepareAttachmentUpload(upload: {
    conversationId: string
    messageId: string
    mediaKind: AttachmentKind
    byteSize: number
    variant?: 'soundtrack'
    fileChunks?: 1
  }): Promise<MediaUploadPlan>
  prepareAvatarUpload(upload: {
    scope: 'profile-avatar' | 'group-avatar'
    path: string
    contentType: 'image/jpeg'
    byteSize: number
  }): Promise<MediaUploadPlan>
  uploadPreparedMedia(plan: MediaUploadPlan, bytes: Uint8Array, contentType: string): Promise<void>
  uploadMediaPart(url: string, bytes: Uint8Array): Promise<void>
  completeMediaUpload(path: string): Promise<void>
  getMediaDownloads(paths: readonly (string | undefined)[]): Promise<Map<string, MediaDownload>>
  removeExternalMedia(paths: readonly (string | undefined)[]): Promise<void>
}
