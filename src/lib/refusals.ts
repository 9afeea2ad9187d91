/** The mark in an error's `hint` by which the service says: people read this sentence as it stands. */
export const FOR_PEOPLE = 'for_people'
