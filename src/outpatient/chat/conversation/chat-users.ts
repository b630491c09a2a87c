import type { Patient } from "@/data/patient/patient";
import { userCenter } from "@/user-center/user-center";
import { ChatUser } from "../data/chat-message";

export function selfChatUser(): ChatUser {
  const { employee } = userCenter;
  return new ChatUser({ uid: employee?.id, name: employee?.name, avatar: employee?.headImgUrl, otherSide: false });
}

/** The patient as a user of the chat, which also works without the patient's file. */
export const patientChatUser = (uid: string | undefined, patient: Patient | undefined): ChatUser =>
  new ChatUser({
    uid,
    name: patient?.name,
    avatar: patient?.wxHeadImgUrl,
    avatarPlaceHolder: patient?.sex === "女" ? "user_avatar_female" : "user_avatar_male",
    otherSide: true,
  });
