import { forCallers, Refusal, text } from '../_platform/function.ts'

/** No video service is connected: there are no films to recover, and none can be asked for. */
export default forCallers(async ({ body }) => {
  switch (text(body, 'action')) {
    case 'recover_page':
      return { kind: 'video_recovery_page', videos: [], nextCursor: null }
    case 'recover':
      return { videos: [] }
    default:
      throw new Refusal(404, 'К серверу пока не подключён сервис видео.')
  }
})
