import { Journal } from "./journal";

/** Messages of the host itself to the user. */
export const notices = new Journal<string>();

/** Call it for what a browser can't do: tells the user, and throws, so that the client doesn't take it for done. */
export function unavailable(text: string): never {
  notices.add(text);
  throw new Error(text);
}
