import { Colors } from "@/theme/colors";

/** How far a visit has come, as lists of patients show it. */
export enum PatientListItemStatusTextStyle {
  draft = 0,
  waitVisit = 1,
  visited = 2,
  /** somebody has to see to it */
  Style4 = 3,
  waitingForTriage = 4,
}

export function patientStatusColor(style: PatientListItemStatusTextStyle | undefined): string {
  switch (style) {
    case PatientListItemStatusTextStyle.draft:
      return Colors.B2;
    case PatientListItemStatusTextStyle.waitVisit:
      return Colors.G2;
    case PatientListItemStatusTextStyle.Style4:
      return Colors.Y2;
    default:
      return Colors.T3;
  }
}
