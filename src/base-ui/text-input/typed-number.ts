/** The number in an input. Undefined while there is none, also after the first key of ".5". */
export const typedNumber = (text: string): number | undefined => (/\d/.test(text) ? Number(text) : undefined);
