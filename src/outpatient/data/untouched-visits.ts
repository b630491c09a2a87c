/**
 * Ids of the visits without registration that were begun on this device and have nothing in them yet. They are deleted
 * when the doctor leaves them like that, so that no nameless patient stays in the queue.
 */
export const untouchedVisits = new Set<string>();
