// All that a phone needs of the client. `testing/toolkit.ts` has what stands in for the device.

export { default as start } from "@/app/main";
export { userCenter } from "@/user-center/user-center";
export { answerCall, draw, emitHostEvent, shareService } from "./host";
