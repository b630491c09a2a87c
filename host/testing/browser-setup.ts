/*
 * Prepares browser tests; the clock is shifted first, before other modules can read it.
 */
import "./afternoon";
import "./patience";
import "@/common-base-module/extensions";
import "../fonts.css";
import "../toolkit/toolkit.css";
import { watchScrolling } from "./at-rest";

watchScrolling();
