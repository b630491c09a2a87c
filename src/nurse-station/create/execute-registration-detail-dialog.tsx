/*
 * Shows the therapist, time, number, product and remark of an appointment in a dialog, under the
 * name of the appointment's type.
 */
import { View } from "@host";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import type { RegistrationFormItem } from "@/registration/data/registration-records";
import { RecordText } from "../records/effect-group-view";

/** Tells of the appointment for which a sheet is written. */
export class ExecuteRegistrationDetailDialog {
  static async show(detail: RegistrationFormItem): Promise<void> {
    const { typeDisplayName = "", doctorName, reserveDate, reserveStart, reserveEnd, visitSourceRemark } = detail;
    // Start and end are joined by a hyphen, and the date goes before them with a space, as in
    // "03-05 09:00-09:30". `format` needs a real `Date`, so a sheet from a draft must have been
    // deserialised first.
    const time = joinTexts([reserveDate?.format("MM-dd"), joinTexts([reserveStart, reserveEnd], "-")], " ");
    await showConfirmDialog(
      typeDisplayName,
      <View style={{ alignSelf: "stretch" }}>
        <RecordText title="理疗师" content={doctorName} />
        <RecordText title="时间" content={time} />
        <RecordText title="号数" content={detail.displayOrderNumber} />
        <RecordText title="项目" content={detail.registrationProductName} />
        <RecordText title="备注" content={visitSourceRemark} />
      </View>,
    );
  }
}
