interface FocusableInput {
  focus(): void;
  blur(): void;
}

/**
 * The text input that has the focus. It is in a file of its own so that lower layers can take the focus away without
 * importing the input.
 */
export const focusedInput: { current: FocusableInput | undefined } = { current: undefined };
