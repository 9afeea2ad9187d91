// Every table and function of the service that messaging touches, and the columns it reads: the one place
// that knows them by name.

export const tables = {
  profiles: 'profiles',
  conversations: 'conversations',
  members: 'conversation_members',
  messages: 'messages',
  receipts: 'message_receipts',
  reactions: 'message_reactions',
  devices: 'devices',
  keyCopies: 'conversation_device_keys',
  keyRequests: 'conversation_key_requests',
  aiRooms: 'ai_rooms',
} as const

/**
 * Each value goes into `select` as it stands, and the row types in `rows.ts` are only claimed for
 * the answer, not checked. So a list and its type have to change together: a field added to
 * `MessageRow` but not to `message` would pass the compiler and be undefined when `openedMessage`
 * reads it. Reactions and the message head aren't here, as their readers write their own short
 * lists.
 */
export const columns = {
  conversation:
    'id,kind,created_by,title_ciphertext,title_nonce,title_aad,retention_minutes,retention_changed_at,avatar_path,updated_at',
  member:
    'conversation_id,user_id,role,can_manage_ai_agents,can_manage_ai_project,notification_sound_muted_indefinitely,notification_sound_muted_until',
  profile: 'id,handle,display_name,bio,avatar_path',
  aiRoom: 'conversation_id,provider,team_mode,allow_web,allow_images',
  message:
    'id,conversation_id,sender_id,kind,ciphertext,nonce,aad,encryption_version,attachment_path,attachment_nonce,attachment_aad,reply_to_id,expires_at,edited_at,created_at',
  keyCopy:
    'conversation_id,recipient_device_id,ephemeral_public_key,key_ciphertext,nonce,aad,encryption_version',
} as const

/**
 * The keys are for this code, the values are what `client.rpc` sends. A function renamed at the
 * service needs a change of its value here; a renamed parameter needs one at the caller, since
 * argument names such as `target_message_ids` stand there.
 */
export const functions = {
  searchProfiles: 'search_profiles',
  createDirect: 'create_direct',
  createGroup: 'create_group',
  addGroupMember: 'add_group_member',
  removeGroupMember: 'remove_group_member',
  setGroupMemberRole: 'set_group_member_role',
  setGroupMemberAiPermissions: 'set_group_member_ai_permissions',
  leaveGroup: 'leave_group',
  setRetention: 'set_conversation_retention',
  setNotificationSound: 'set_conversation_notification_sound',
  unreadCounts: 'get_unread_counts',
  previews: 'get_conversation_previews',
  markRead: 'mark_visible_messages_read',
  deliveryStates: 'get_message_delivery_states_for_messages',
  requestKeyCopy: 'request_conversation_key_copy',
  storeKeyCopy: 'store_conversation_device_key',
  missingKeyCopies: 'missing_key_copies',
  presence: 'get_conversation_presence',
  clearHistory: 'clear_conversation_history',
  deletedMessages: 'get_deleted_messages',
} as const

/** Functions that run beside the database. */
export const edgeFunctions = {
  sendPush: 'send-push',
  linkPreview: 'link-preview',
  media: 'media-access',
} as const
