/** So long after a tap, what begins still belongs to it. */
const reach = 1000;

let lastTap: number | undefined;

/** What a user begins with a tap: when it fails and nobody handles that, he is told. */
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
