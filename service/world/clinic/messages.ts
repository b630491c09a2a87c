/*
 * Keeps all employees' messages in one list in memory. The constructor fills it with the examples
 * of each member, sending puts new ones at the front, and reading filters by recipient without
 * sorting, so the order of insertion is the order shown.
 */
import { MsgCategory, type MsgType } from "../../../src/data/notifications/message-codes";
import { newId } from "../../ids";
import { type Member, People } from "../people/people";
import type { World } from "../world";
import { exampleMessages, type MessageBody } from "./example-messages";

export interface Message {
  id: string;
  to: Member;
  category: MsgCategory;
  body: MessageBody;
  created: Date;
  isRead: boolean;
}

/** The messages to each employee, the newest first, and the types for which their devices show notifications. */
export class Messages {
  private readonly messages: Message[] = [];
  /**
   * Entries join the employee's id and the message type, so a silenced type is silenced in all
   * clinics of that employee, while messages belong to one member.
   */
  private readonly silenced = new Set<string>();

  constructor(private readonly world: World) {
    for (const member of world.store(People).members) {
      for (const { category, body, created } of exampleMessages(world, member)) {
        // The body is kept as the same object. Copying it with a spread would calculate the
        // figures of every daily report at the start.
        this.messages.push({ id: newId(), to: member, category, body, created, isRead: false });
      }
    }
  }

  /** Sends a message. System notices are also shown immediately on every open page. */
  send(to: Member, category: MsgCategory, body: MessageBody): Message {
    const message = { id: newId(), to, category, body, created: this.world.now(), isRead: false };
    // Adding at the end would show a new message below the oldest example.
    this.messages.unshift(message);
    if (category === MsgCategory.categorySystem) {
      const { title, content } = body;
      const notice = { id: message.id, messageBody: { messageBody: { data: { title, content } } } };
      this.world.push.publish("systemMessageNotify", notice, {
        clinicId: to.clinic.clinicId,
        employeeId: to.employee.id,
      });
    }
    return message;
  }

  of(member: Member, category?: MsgCategory): Message[] {
    return this.messages.filter(({ to, category: of }) => to === member && (category === undefined || of === category));
  }

  isSilenced(employeeId: string, type: MsgType): boolean {
    return this.silenced.has(`${employeeId} ${type}`);
  }

  setSilenced(employeeId: string, type: MsgType, silenced: boolean): void {
    if (silenced) this.silenced.add(`${employeeId} ${type}`);
    else this.silenced.delete(`${employeeId} ${type}`);
  }
}
