/** Work that begins within this many milliseconds after a tap counts as caused by the tap. */
const reach = 1000;

let lastTap: number | undefined;

/**
 * Knows whether a tap of the user caused the running work: if that work fails and nobody handles the error, the user
 * must be told.
 */
export const userSteps = {
  /** Tells the user; the application sets it. */
  tell: undefined as ((error: unknown) => void) | undefined,

  tapped(): void {
    lastTap = Date.now();
  },

  isUnderWay(): boolean {
    return lastTap !== undefined && Date.now() - lastTap < reach;
  },
};
