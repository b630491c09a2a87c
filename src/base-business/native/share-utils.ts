/** Holds the view that share pages capture as the thumbnail of what they share. */
export class ShareUtils {
  static _shareIconRef: { captureToFile(path: string): Promise<boolean> } | null = null;
}
