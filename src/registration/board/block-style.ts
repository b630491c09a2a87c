import { Colors } from "@/theme/colors";
import { RegistrationStatusV2 } from "../data/registration-codes";

interface BlockStyle {
  color: string;
  /** of the patient's name */
  nameColor: string;
  backgroundColor: string;
}

const { waitingSignIn, waitingSignInContacted, diagnosed } = RegistrationStatusV2;

/**
 * Amber for patients who haven't arrived, the accent colour for those who are here, and grey for those who were seen.
 */
export function statusStyle(status: RegistrationStatusV2 | undefined): BlockStyle {
  if (status === waitingSignIn || status === waitingSignInContacted)
    return { color: Colors.Y2, nameColor: Colors.T1, backgroundColor: Colors.Y7 };
  if (status === diagnosed) return { color: Colors.T3, nameColor: Colors.T3, backgroundColor: Colors.bg1 };
  return { color: Colors.B1, nameColor: Colors.T1, backgroundColor: Colors.sheBaoCardOnTouch_bg };
}
