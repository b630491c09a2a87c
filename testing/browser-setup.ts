import "./afternoon";
import "./patience";
import "@/common-base-module/extensions";
import "../host/fonts.css";
import "../host/toolkit/toolkit.css";
import { watchScrolling } from "./at-rest";

watchScrolling();
