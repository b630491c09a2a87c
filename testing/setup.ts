import "./afternoon";
import "./patience";
import "@/common-base-module/extensions";
