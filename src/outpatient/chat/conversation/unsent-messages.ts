import { clinicMark } from "@/base-business/clinic-cache";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { IMMsg } from "../data/im-msg";

/** What an employee has written in a conversation and the service hasn't confirmed. It outlives the chat's page. */
export class UnsentMessages {
  private readonly key: string;
  private readonly isSameClinic = clinicMark();
  private stored: string | undefined;

  constructor(conversationId: string) {
    this.key = `unsent messages ${conversationId}`;
    this.stored = clinicSharedPreferences.getString(this.key);
  }

  read(): IMMsg[] {
    return this.stored ? (JSON.parse(this.stored) as object[]).map(IMMsg.fromJson) : [];
  }

  keep(messages: readonly IMMsg[]): void {
    const text = messages.length > 0 ? JSON.stringify(messages) : undefined;
    if (text === this.stored || !this.isSameClinic()) return;
    this.stored = text;
    clinicSharedPreferences.setString(this.key, text);
  }
}
