/*
 * Tells the front desk that a booking or a signing in has succeeded, and lists what the patient
 * needs to know. show turns the detail into rows of title and text, puts them below a picture and
 * the title, and hands this content to a dialog with one button. Nothing is kept between calls.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { DialogBuilder } from "@/base-ui/dialog/dialog-builder";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { RegistrationDetail } from "../data/registration-records";
import { timePeriodText } from "../data/time-texts";

/**
 * Chooses only the title; the rows are the same for both.
 */
export enum RegistrationSuccessDialogType {
  finish = 1,
  signIn = 2,
}

interface SuccessOptions {
  detail: RegistrationDetail;
  type: RegistrationSuccessDialogType;
}

/**
 * Signing in goes before the kind of booking: a reserved registration gives "签到成功" for signIn and
 * "预约成功" for finish. Without a form item, finish gives "挂号成功".
 */
export function successTitle({ detail, type }: SuccessOptions): string {
  const booked = detail.registrationFormItem?.isReserved ? "预约" : "挂号";
  return `${type === RegistrationSuccessDialogType.signIn ? "签到" : booked}成功`;
}

/** The texts to read to the patient after the booking. */
function successRows({ patient, registrationFormItem: line }: RegistrationDetail): [title: string, text: string][] {
  const day = TimeUtils.formatDate(line?.reserveDate, "M月d日") ?? "";
  const time = line ? timePeriodText(line) : "";
  const rows: [string, string][] = [
    ["患者", patient?.name ?? ""],
    ["医生", line?.displayDoctorDepartName ?? ""],
    ["日期", day],
    ["时间", time],
    ["号数", line?.displayOrderNumber ?? ""],
    ["诊室", line?.consultingRoomName ?? ""],
  ];
  // Missing values were made empty texts above, so this drops their rows. A detail without a form
  // item keeps at most the patient's name.
  return rows.filter(([, text]) => text);
}

export class RegistrationSuccessDialog {
  static async show(options: SuccessOptions): Promise<void> {
    const rows = successRows(options.detail);
    const content = (
      <View>
        <View style={{ alignItems: "center", gap: Sizes.dp16, paddingBottom: Sizes.dp16 }}>
          <AssetImageView
            name="image_dlg_success"
            ignoreTheme={false}
            style={{ width: Sizes.dp42, height: Sizes.dp42 }}
          />
          <KivText style={TextStyles.t18MT1}>{successTitle(options)}</KivText>
        </View>
        {rows.map(([name, text], index) => renderContentItem(name, text, index < rows.length - 1))}
      </View>
    );
    // content and positive are set on the builder before show is called on the same object.
    await Object.assign(new DialogBuilder(), { content, positive: "知道了" }).show();
  }
}

/**
 * Defined below the class as a const, which works because show runs only after the module has been
 * evaluated. The title is the key, so titles must differ within the dialog. The last row gets no
 * space below it.
 */
const renderContentItem = (title: string, text: string, showBottomLine: boolean): ReactNode => (
  <View key={title} style={{ flexDirection: "row", paddingBottom: showBottomLine ? Sizes.dp6 : 0 }}>
    <KivText style={TextStyles.t16NT2.copyWith({ lineHeight: Sizes.dp24 })}>{`${title}：`}</KivText>
    <KivText style={[TextStyles.t16NT1.copyWith({ lineHeight: Sizes.dp24 }), { flex: 1 }]}>{text}</KivText>
  </View>
);
