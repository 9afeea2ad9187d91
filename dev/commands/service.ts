// `npm run service`: the local service alone.
import '../service/main.ts'
