/*
 * Gives typed access to the host's WeChat functions: registration, sharing, payment, sign-in and
 * mini programs. Each method passes its argument object on unchanged through `call`, so the field
 * names and enum values here are what the host receives. The only state is the flag that
 * registration has succeeded, and the other methods don't consult it.
 */
import { host } from "@host";

/**
 * The numbers themselves go to the host within `WxShareContent`, so renumbering a member changes
 * the scene that is asked for.
 */
export enum WxShareScene {
  session = 0,
  timeline = 1,
  favorite = 2,
  specifiedSession = 3,
}

export enum WxShareTransactionType {
  img = "img",
  webpage = "webpage",
  miniProgram = "miniProgram",
}

/** Other codes: -1 an error, -2 cancelled by the user. */
export enum WxPayResultCode {
  success = 0,
}

export enum MiniProgramType {
  WXMiniProgramTypeRelease = 0,
  WXMiniProgramTypeTest = 1,
  WXMiniProgramTypePreview = 2,
}

export interface WxShareContent {
  type: WxShareTransactionType;
  scene: WxShareScene;
  title?: string;
  description?: string;
  /** the file of the picture to share */
  path?: string;
  url?: string;
  thumbPath?: string;
  userName?: string;
  miniProgramType?: MiniProgramType;
}

export interface WxPayOrder {
  appId?: string;
  partnerId?: string;
  prepayId?: string;
  package?: string;
  nonceStr?: string;
  timestamp?: string | number;
  sign?: string;
}

const call = <T = void>(method: string, args?: object) => host.call<T>("WxApi", method, args);

export class WxApi {
  /**
   * Stays true once set; nothing in this class resets it.
   */
  static registered_ = false;

  static async registerApp(): Promise<void> {
    await call("registerApp");
    // Reached only when the host's call has resolved. If it rejects, the flag keeps its value and
    // the caller gets the error.
    WxApi.registered_ = true;
  }

  static isWeChatInstalled(): Promise<boolean> {
    return call("isWeChatInstalled");
  }

  static launchMiniProgram(options: {
    userName: string;
    miniProgramType: MiniProgramType;
    path: string;
  }): Promise<void> {
    return call("launchMiniProgram", options);
  }

  static share(content: WxShareContent): Promise<void> {
    return call("share", content);
  }

  /** answers a `WxPayResultCode`, or -1 or -2 */
  static pay(order: WxPayOrder): Promise<number> {
    return call("pay", order);
  }

  /** the code with which the service signs the employee in */
  static auth(): Promise<{ code: string }> {
    return call("auth");
  }
}
