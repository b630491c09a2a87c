import { OssUpdateModules } from "@/base-business/oss-folders";
import { session } from "@/base-business/session";

/** Where the clinic's storage keeps pictures and voice messages of chats. */
export const chatFolder = (): string => `${session.clinic?.clinicId ?? ""}/${OssUpdateModules.IM}`;
