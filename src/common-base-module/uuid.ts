export class UUIDGen {
  /** A local identifier: a random (version 4) UUID without its dashes. */
  static generate(): string {
    return "xxxxxxxxxxxx4xxxyxxxxxxxxxxxxxxx".replace(/[xy]/g, (letter) => {
      const digit = Math.floor(Math.random() * 16);
      return (letter === "x" ? digit : (digit & 3) | 8).toString(16);
    });
  }
}
