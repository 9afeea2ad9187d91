// Stands in for what administrators may do through the service's client. A page uses one thing of it, to sign itself
// out, and loads it for that moment.
import type AdminApi from '@supabase/auth-js/dist/module/GoTrueAdminApi.js'

type Settings = ConstructorParameters<typeof AdminApi>[0]

export default class LaterAdminApi {
  private readonly settings: Settings

  constructor(settings: Settings) {
    this.settings = settings
  }

  async signOut(...values: Parameters<AdminApi['signOut']>) {
    const module = await import('@supabase/auth-js/dist/module/GoTrueAdminApi.js')
    return new module.default(this.settings).signOut(...values)
  }
}
