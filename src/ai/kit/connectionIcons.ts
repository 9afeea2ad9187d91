/*
 * Finds the drawing for a type of connection in a fixed table, with a puzzle piece for types it
 * doesn't list.
 */
import {
  analyticsOutline,
  cardOutline,
  cashOutline,
  extensionPuzzleOutline,
  folderOpenOutline,
  globeOutline,
  logoAppleAppstore,
  logoFacebook,
  logoGithub,
  logoGooglePlaystore,
  logoInstagram,
  logoPinterest,
  logoReddit,
  logoThreads,
  logoTiktok,
  logoTwitter,
  mailOutline,
  megaphoneOutline,
  serverOutline,
} from 'ionicons/icons'
import type { IconDrawing } from '../../ui/index.ts'

/**
 * Keys must match the type exactly, case included: 'gmail' finds the envelope, 'Gmail' the puzzle
 * piece. Some types share a drawing, so an icon alone doesn't identify a connection.
 */
const connectionIconByType: Readonly<Record<string, IconDrawing>> = {
  'ssh-server': serverOutline,
  'meta-ads': logoFacebook,
  revenuecat: cashOutline,
  'app-store-connect': logoAppleAppstore,
  'google-play-console': logoGooglePlaystore,
  'google-ads': megaphoneOutline,
  'google-analytics': analyticsOutline,
  instagram: logoInstagram,
  tiktok: logoTiktok,
  threads: logoThreads,
  pinterest: logoPinterest,
  twitter: logoTwitter,
  reddit: logoReddit,
  'google-drive': folderOpenOutline,
  gmail: mailOutline,
  stripe: cardOutline,
  'subscription-backend': serverOutline,
  'github-repository': logoGithub,
  'supabase-project': serverOutline,
  'browser-session': globeOutline,
}

/**
 * Without the check for own keys, a type such as 'toString' would return an inherited function
 * where a drawing is expected.
 */
export const connectionIcon = (type: string): IconDrawing =>
  Object.hasOwn(connectionIconByType, type) ? connectionIconByType[type] : extensionPuzzleOutline
