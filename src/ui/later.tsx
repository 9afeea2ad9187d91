import { lazy, Suspense, type ComponentType } from 'react'

import { afterFirstPicture } from '../lib/work/firstPicture.ts'
import { untilLoaded } from '../lib/work/untilLoaded.ts'

/** For what nobody sees at first, such as menus and sheets: its code comes after the first picture. */
export function later<Props extends object = object>(
  load: () => Promise<ComponentType<Props>>,
  /** What stands in its place until then. */
  Waiting?: ComponentType,
): ComponentType<Props> {
  const Part = lazy(async () => {
    await afterFirstPicture()
    // a refusal would take down the whole window around it
    return { default: (await untilLoaded(load)) as ComponentType<object> }
  })
  return (props) => (
    <Suspense fallback={Waiting && <Waiting />}>
      <Part {...props} />
    </Suspense>
  )
}
