import type { ReactNode } from "react";
import { DisposableTracker } from "@/common-base-module/disposable";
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
  uid?: string;
  name?: string;
  avatar?: string;
  /** the picture that stands in for an avatar */
  avatarPlaceHolder?: string;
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
  /** nothing while the message only exists in the view */
  obj?: IMMsg;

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
