/*
 * Builds the route table from the screens under `routes`, each loaded on demand and keyed by its
 * path within that folder.
 */
import type { ComponentType } from 'react'
import { createRouteTable } from '../navigation/index.ts'

const files = import.meta.glob<{ default: ComponentType }>([
  '../../../routes/**/*.tsx',
  '!../../../routes/_layout.tsx',
])

export const table = createRouteTable(
  Object.fromEntries(Object.entries(files).map(([file, load]) => [file.replace(/^.*?routes\//, ''), load])),
)
