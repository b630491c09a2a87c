import "@/common-base-module/extensions";
