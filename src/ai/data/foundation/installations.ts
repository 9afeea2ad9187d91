/*
 * Names an installation by its place and listing, and derives the list of installed listings from
 * those entries.
 */
import type { InstallationTarget, ListingInstallation, LocalAiWorkspace } from '../records/index.ts'

export const installationKey = (listingId: string, { targetType, targetId }: InstallationTarget) =>
  `${targetType}:${targetId}:${listingId}`

/**
 * An entry without a `listingId` has the listing's id itself as its key.
 */
export const installationListingId = (key: string, { listingId }: ListingInstallation) => listingId ?? key

/** After every change of `installations`. */
export function refreshInstalledListingIds(workspace: LocalAiWorkspace): void {
  const installed = Object.entries(workspace.installations).map(([key, entry]) =>
    installationListingId(key, entry),
  )
  // A listing in two rooms counts once.
  workspace.installedListingIds = [...new Set(installed)]
}
