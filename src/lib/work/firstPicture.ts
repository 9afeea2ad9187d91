// A start shows something first: code that this can do without is loaded after it.
let drawn: PromiseWithResolvers<void> | undefined

/** Said by a page at its very beginning. Where nobody says it, as in tests and workers, nothing waits. */
export const expectFirstPicture = () => void (drawn ??= Promise.withResolvers())

/** Also said when there can't be one without what waits, or nobody is looking. */
export const firstPictureDrawn = () => drawn?.resolve()

export const afterFirstPicture = async () => drawn?.promise
