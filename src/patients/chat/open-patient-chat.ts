import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";

/** For other areas too: the page's code comes with its first use. */
export function openPatientChat(patientId: string, conversationId?: string): Promise<void> {
  const load = () => import("./patient-chat-page");
  return KIVNavigator.navigateToPage(latePage(load, "PatientChatPage", { patientId, conversationId }));
}
