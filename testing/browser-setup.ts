import { clock } from "./afternoon";
import "./patience";
import "@/common-base-module/extensions";
import "../host/fonts.css";
import "../host/toolkit/toolkit.css";
import { beforeEach } from "vitest";
import { watchScrolling } from "./at-rest";

watchScrolling();

// the client ignores a tap that follows too quickly on another one, which may have been the last test's
beforeEach(() => {
  clock.lead += 320;
});
