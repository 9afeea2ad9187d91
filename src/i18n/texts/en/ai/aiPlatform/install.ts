/*
 * Gives the English wording for installing an agent, choosing its video generator, and seeing or
 * removing its installations.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * removeHint needs both {{name}} and {{target}}, since one agent may be installed in several
 * places and just one of them is being cleared. installedCount takes {{count}}: 2 gives "2
 * installed".
 */
export const install: AiTexts['aiPlatform']['install'] = {
  title: 'Install agent',
  where: 'Where to install',
  connections: 'Connections',
  videoGenerator: 'Video generator',
  videoGeneratorHint:
    'Choose the paid generator now. It can be changed later in this room; the agent will not ask in chat.',
  permissions: 'Permissions',
  control: 'Control level',
  action: 'Install and activate',
  done: 'Agent installed',
  doneHint: 'The agent is now visible in the selected workspace.',
  installedHere: 'Installed in this project',
  installedCount: '{{count}} installed',
  remove: 'Remove',
  removeTitle: 'Remove agent?',
  removeHint: 'Remove {{name}} from {{target}}? Other installations will remain.',
  connectionsHint: 'Only required access types are requested. The creator never receives your credentials.',
  installedIn: 'Installed in',
  addElsewhere: 'Add somewhere else',
  chooseVideoGenerator: 'Choose generator',
  generatorSaved: 'Video generator updated',
}
