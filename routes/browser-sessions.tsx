import { Redirect } from '../src/page/navigation/index.ts'

/** Sessions belong to a project. */
export default () => <Redirect to="/projects" />
