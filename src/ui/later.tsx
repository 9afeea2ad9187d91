import { lazy, Suspense, type ComponentType } from 'react'

import { afterFirstPicture } from '../lib/work/firstPicture.ts'

const ANOTHER_TRY_AFTER_MS = 2000

/** For what nobody sees at first, such as menus and sheets: its code comes after the first picture. */
export function later<Props extends object = object>(
  load: () => Promise<ComponentType<Props>>,
  /** What stands in its place until then. */
  Waiting?: ComponentType,
): ComponentType<Props> {
  const Part = lazy(async () => {
    await afterFirstPicture()
    return { default: (await untilLoaded(load)) as ComponentType<object> }
  })
  return (props) => (
    <Suspense fallback={Waiting && <Waiting />}>
      <Part {...props} />
    </Suspense>
  )
}

/** A file that can't be read just now is read again: a refusal would take down the whole window around it. */
async function untilLoaded<Loaded>(load: () => Promise<Loaded>): Promise<Loaded> {
  for (;;) {
    try {
      return await load()
    } catch {
      await new Promise((resolve) => setTimeout(resolve, ANOTHER_TRY_AFTER_MS))
    }
  }
}
