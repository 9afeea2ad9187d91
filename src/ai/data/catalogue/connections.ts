/*
 * Lists the services that a project can connect and how each one is authorised. The rows are
 * tuples to keep the table short; the map at the end gives them field names and marks every one as
 * available. The order of the rows is kept, so moving a row moves the service on the screen. The
 * import brings in types only, so nothing of the rules module is loaded at run time for this list.
 */
import type { CONNECTION_TYPES } from '../../../../supabase/functions/_brain/rules/connections.ts'
import type { ConnectionCatalogEntry } from '../records/index.ts'

/**
 * Any element of the shared list. A row whose type isn't in that list fails to compile, but the
 * check works in one direction only: a type added there and forgotten here causes no error, and
 * the service is simply absent from the catalogue.
 */
type Type = (typeof CONNECTION_TYPES)[number]

// prettier-ignore
const services: [type: Type, name: string, purpose: string, authType: ConnectionCatalogEntry['authType']][] = [
  ['ssh-server', 'SSH Servers', 'Protected servers for AI room actions', 'internal'],
  ['meta-ads', 'Meta Ads', 'Ad analysis and campaign drafts', 'oauth'],
  ['revenuecat', 'RevenueCat', 'Subscriptions, conversions and revenue', 'api'],
  ['app-store-connect', 'App Store Connect', 'Installs, conversion and store metrics', 'api'],
  ['google-play-console', 'Google Play Console', 'Android installs, reviews, subscriptions and store metrics', 'api'],
  ['google-ads', 'Google Ads', 'Campaign data and draft changes', 'oauth'],
  ['google-analytics', 'Google Analytics', 'Traffic and product analytics', 'oauth'],
  ['instagram', 'Instagram', 'Content drafts and account insights', 'oauth'],
  ['tiktok', 'TikTok', 'Content and advertising workflows', 'oauth'],
  ['threads', 'Threads', 'Threads posts and account insights', 'oauth'],
  ['pinterest', 'Pinterest', 'Pins, boards and account insights', 'oauth'],
  ['twitter', 'X (Twitter)', 'Posts, profile and audience insights', 'oauth'],
  ['reddit', 'Reddit', 'Community research and content workflows', 'oauth'],
  ['google-drive', 'Google Drive', 'Project files and creative assets', 'oauth'],
  ['gmail', 'Email', 'Gmail or secure IMAP/SMTP mailboxes for support workflows', 'oauth'],
  ['stripe', 'Stripe', 'Subscription lookup, cancellation and customer audit block', 'api'],
  ['subscription-backend', 'Database', 'MySQL, PostgreSQL, Supabase or HTTPS API for project tasks', 'api'],
  ['github-repository', 'GitHub Repository', 'Read project code, checks and prepare approved fixes in the current branch', 'oauth'],
  ['supabase-project', 'Supabase Project', 'Read project metadata, schema and staging logs', 'oauth'],
  ['browser-session', 'Browser Session', 'Work in web tools without a full API', 'internal'],
]

/** The kinds of services that a project can connect, in the order in which people see them. */
export const CONNECTION_CATALOG: readonly ConnectionCatalogEntry[] = services.map(
  ([type, name, purpose, authType]) => ({ type, name, purpose, status: 'available', authType }),
)
