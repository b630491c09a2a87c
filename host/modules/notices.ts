import { Journal } from "./journal";

/** What the host itself tells the person at the screen. */
export const notices = new Journal<string>();

/** For what this host can't do: said on the screen, and thrown, so that nobody takes it for done. */
export function unavailable(text: string): never {
  notices.add(text);
  throw new Error(text);
}
