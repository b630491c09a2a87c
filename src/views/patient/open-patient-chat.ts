import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";

/**
 * Opens the chat page, which is only loaded when it is first used. Other areas call this too. `requestId`: the patient's
 * request for an appointment that is to be answered first.
 */
export function openPatientChat(patientId: string, conversationId?: string, requestId?: string): Promise<void> {
  const load = () => import("@/patients/chat/patient-chat-page");
  return KIVNavigator.navigateToPage(latePage(load, "PatientChatPage", { patientId, conversationId, requestId }));
}
