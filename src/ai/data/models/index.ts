/*
 * Joins the three factories into one flat object over the same foundation; their method names must
 * differ, since a later spread replaces an earlier one.
 */
import type { AiDataFoundation } from '../foundation/index.ts'
import { createModelCatalog } from './catalog.ts'
import { createProviders } from './providers.ts'
import { createStrategies } from './strategies.ts'

export const createModels = (foundation: AiDataFoundation) => ({
  ...createModelCatalog(foundation),
  ...createProviders(foundation),
  ...createStrategies(foundation),
})
