interface FocusableInput {
  focus(): void;
  blur(): void;
}

/** The text input that has the focus. Kept apart from the inputs so that lower layers can blur without knowing them. */
export const focusedInput: { current: FocusableInput | undefined } = { current: undefined };
