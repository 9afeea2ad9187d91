import { forCallers, Refusal, tellingRefusals } from '../_platform/function.ts'

/** No network can be reached yet: nothing is taken, prepared or published. */
export default forCallers(
  tellingRefusals(async () => {
    throw new Refusal(400, 'К сервису пока не подключена ни одна соцсеть: публиковать некуда.')
  }),
)
