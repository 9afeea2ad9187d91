import { Redirect } from '../src/page/navigation/index.ts'

/** Connections belong to a project. */
export default () => <Redirect to="/projects" />
