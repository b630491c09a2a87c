/** The text input that has the focus. Kept apart from the inputs so that the navigator can blur without knowing them. */
export const focusedInput: { current: { blur(): void } | undefined } = { current: undefined };
