/*
 * Offers a stored file to the browser's share sheet, or saves it as a download where files can't
 * be shared.
 */
import { files } from "./files/files";
import type { HostModule } from "./module";
import { fileName, saveFile } from "./save-file";

export const share: HostModule = {
  async share({ path }: { path: string }) {
    const content = await files.read(path);
    // A blob of unknown type has "" as its type, which becomes "text/plain" here.
    const file = new File([content], fileName(path), { type: content.type || "text/plain" });
    if (!navigator.canShare?.({ files: [file] })) return saveFile(content, file.name);
    await navigator.share({ files: [file] }).catch((error: DOMException) => {
      // closing the share sheet isn't an error
      if (error.name !== "AbortError") throw error;
    });
  },
};
