import type { CloudInboxChat } from '../../../supabase/functions/_cloud/contract.ts'

/** The service that makes bots has a page of its own. */
export const hrefOfCloudChat = ({ kind, id }: Pick<CloudInboxChat, 'kind' | 'id'>) =>
  kind === 'service' ? '/bots' : `/cloud/${id}`
