// All that a phone needs of the client. It is imported anew for each phone.
export { device, draw, emitHostEvent, shareService, traffic } from "@testing/clinic/host";
export { default as start } from "@/app/main";
export { userCenter } from "@/user-center/user-center";
export { Drawn } from "./screen";
