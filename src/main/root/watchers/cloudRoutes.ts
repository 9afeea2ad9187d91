const name = '[a-z][a-z0-9_]{4,31}'
const id = '[0-9a-f-]{36}'
const routes = new RegExp(`^/(bots|channels/new|b/${name}|c/${name}|j/${id}|cloud/${id})$`)

/** Whether a link from outside may open this. */
export const validCloudRoute = (path: string): boolean => routes.test(path)
