import type { ReactNode } from "react";
import { DisposableTracker } from "@/common-base-module/disposable";
import type { PictureName } from "@/theme/picture-names";
import type { IMMsg } from "./im-msg";

export enum ChatMessageStatus {
  sending = 0,
  unread = 1,
  read = 2,
  revoked = 3,
}

/** A participant as the chat shows it. All messages of one sender share it, so it may be filled in later. */
export class ChatUser {
  /** what messages carry in `fromUserId` */
  uid?: string | undefined;
  name?: string | undefined;
  avatar?: string | undefined;
  /** the picture that stands in for an avatar */
  avatarPlaceHolder?: PictureName;
  /** the patient's side */
  otherSide?: boolean;

  constructor(fields: Partial<ChatUser> = {}) {
    Object.assign(this, fields);
  }
}

export interface ChatMessageOptions {
  id?: string | undefined;
  /** of a text message */
  text?: string | undefined;
  /** address of a picture */
  image?: string | undefined;
  imageSize?: { width: number; height: number } | undefined;
  /** of a voice message */
  audio?: { url: string; duration: number } | undefined;
  user?: ChatUser | undefined;
  createdAt?: Date | undefined;
}

/** An entry of the chat's list. Kinds with a look of their own draw themselves in `render`. */
export class ChatMessage extends DisposableTracker {
  id: string | undefined;
  text: string | undefined;
  image: string | undefined;
  imageSize: ChatMessageOptions["imageSize"];
  audio: ChatMessageOptions["audio"];
  user: ChatUser | undefined;
  createdAt: Date | undefined;
  /** without an `id` until the service has sent it back */
  obj?: IMMsg;
  /** It hasn't reached the service, as far as this device knows. */
  sendFailed = false;

  constructor({ id, text, image, imageSize, audio, user, createdAt }: ChatMessageOptions = {}) {
    super();
    this.id = id;
    this.text = text;
    this.image = image;
    this.imageSize = imageSize;
    this.audio = audio;
    this.user = user;
    this.createdAt = createdAt;
  }

  get status(): ChatMessageStatus {
    return this.obj?.id ? (this.obj.status ?? ChatMessageStatus.unread) : ChatMessageStatus.sending;
  }

  /** a line of the service, of none of the participants */
  get isSystemMsg(): boolean {
    return false;
  }

  /** Nothing: the chat draws a bubble. */
  render(): ReactNode {
    return undefined;
  }

  updateObj(obj: IMMsg): void {
    this.obj = obj;
  }
}
