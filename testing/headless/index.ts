// All that a phone needs of the client. `testing/toolkit.ts` has what stands in for the device.

import { files } from "../../host/modules/files/files";

export { default as start } from "@/app/main";
export { userCenter } from "@/user-center/user-center";
export { answerCall, draw, emitHostEvent, shareService } from "./host";

/** Ends the client at once, as when the phone has no power any more. Answers the device's files for the next client. */
export function end(): object {
  const kept = { ...files };
  Object.assign(files, { storage: { run: () => new Promise(() => {}) } });
  return kept;
}

export const keep = (kept: object) => Object.assign(files, kept);
