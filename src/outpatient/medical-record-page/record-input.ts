/** The open input page of a medical record, if there is one: `written` tells what the doctor has changed there. */
export const recordInput: { written?: (() => unknown) | undefined } = {};
