import { Colors } from "@/theme/colors";
import { RegistrationStatusV2 } from "../data/registration-codes";

/** Who has yet to come stands out, who has been seen steps back. */
export function statusStyle(status: RegistrationStatusV2 | undefined): { color: string; backgroundColor: string } {
  if (status === RegistrationStatusV2.waitingSignIn) return { color: Colors.Y2, backgroundColor: Colors.Y7 };
  const color = status === RegistrationStatusV2.diagnosed ? Colors.T1Mask30 : Colors.B1;
  return { color, backgroundColor: Colors.B10 };
}
