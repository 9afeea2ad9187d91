export { type Cloud, CloudProvider, useCloud } from './CloudProvider.tsx'
export { createCloud } from './createCloud.ts'
export { hrefOfCloudChat } from './inbox/hrefOfCloudChat.ts'
export type { CloudInboxChat } from '../../supabase/functions/_cloud/contract.ts'
