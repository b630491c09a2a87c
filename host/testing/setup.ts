import "./afternoon";
import "@/common-base-module/extensions";
