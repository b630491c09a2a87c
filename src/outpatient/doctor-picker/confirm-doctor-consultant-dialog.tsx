/*
 * Shows the dialog for handing a waiting patient over to a doctor and, optionally, a consultant.
 * The choices are made on a second page: a doctor comes back from it as a visit with time, number
 * and fee, a consultant as a plain record, and both wait in the state until the employee confirms.
 * What the state doesn't hold is taken from the props, which describe the patient's present doctor
 * and booking. Confirming closes the dialog with the merged answer, cancelling closes it without
 * one. Nothing is saved here; the caller of show gets the answer.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import type { ClinicDoctorInfo } from "@/data/employee";
import { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ConsultantList } from "@/user-center/staff-records";
import { DoctorOrConsultantType } from "../data/outpatient-codes";
import { DoctorAndConsultantInfo } from "../data/sheet-records";
import { type DentistryDoctorInfo, isCurrentCrm, type VisitOptions } from "./doctor-visit";
import { handleReserveTimeRange } from "./reserve-time";
import { SelectDoctorConsultantDialog } from "./select-doctor-consultant-dialog";

interface Options extends VisitOptions {
  /** the visit's current status */
  revisitStatus?: RegistrationRevisitStatus | undefined;
}

interface Choice {
  visit?: DentistryDoctorInfo | undefined;
  consultantInfo?: ConsultantList | undefined;
}

/** Asks who will see a patient who is already here. */
export class ConfirmDoctorConstantDialog extends BaseComponent<Options, Choice> {
  override state: Choice = {};

  static show(options: Options): Promise<DoctorAndConsultantInfo | undefined> {
    return showDialog(<ConfirmDoctorConstantDialog {...options} />);
  }

  /**
   * The picked doctor wins over the one for whom the patient is waiting. It is undefined if there
   * is neither, and confirm refuses that.
   */
  private get doctorInfo(): ClinicDoctorInfo | undefined {
    return this.state.visit?.doctorInfo ?? this.props.doctorInfo;
  }

  private readonly chooseDoctor = async (): Promise<void> => {
    // The props go along so that the visit is worked out for this patient and booking, and so that
    // picking the present doctor is recognised as no change.
    const visit = await SelectDoctorConsultantDialog.show(DoctorOrConsultantType.doctor, this.props);
    // Leaving the page without a choice gives undefined, and the earlier pick stays.
    if (visit) this.setState({ visit });
  };

  private readonly chooseConsultant = async (): Promise<void> => {
    const consultantInfo = await SelectDoctorConsultantDialog.show(DoctorOrConsultantType.consultant);
    if (consultantInfo) this.setState({ consultantInfo });
  };

  private readonly confirm = (): void => {
    const { doctorInfo } = this;
    // Checks the id, since a doctorInfo without one names nobody. The dialog stays open for
    // another try.
    if (!doctorInfo?.doctorId) {
      void Toast.show("请选择医生", { warning: true });
      return;
    }
    const { consultantInfo } = this.state;
    const { booking } = this.props;
    // with the same doctor the patient keeps the time that he has
    const visit = this.state.visit && !isCurrentCrm(this.props, doctorInfo) ? this.state.visit : undefined;
    // Without another doctor the status comes from the props and pay stays undefined.
    const { revisitStatus = this.props.revisitStatus, pay } = visit ?? {};
    // The new doctor's time comes first, then the booked one, then the next quarter of an hour: a
    // patient without either who is confirmed at 09:01 gets 09:15 to 09:45.
    const reserveTime = visit?.reserveTime ?? booking?.reserveTime ?? handleReserveTimeRange();
    const reserveDate = booking?.reserveDate ?? new Date();
    const answer = { doctorInfo, consultantInfo, pay, reserveTime, revisitStatus, reserveDate };
    KIVNavigator.pop(Object.assign(new DoctorAndConsultantInfo(), answer));
  };

  /** The time, number and fee that the patient would get with another doctor. */
  private renderVisit(): ReactNode {
    const { visit } = this.state;
    // Picking the present doctor again shows no preview, in line with confirm, which ignores such
    // a visit.
    if (!visit || isCurrentCrm(this.props, visit.doctorInfo)) return null;
    const { reserveTime, orderNoAndTime, revisitStatus, pay } = visit;
    const { orderNo, isAdditional } = orderNoAndTime ?? {};
    // An additional number 7 at 09:15 reads "09:15-09:45，加7号"; without a number the filter below
    // leaves just the time.
    const time = [`${reserveTime.start}-${reserveTime.end}`, orderNo && `${isAdditional ? "加" : ""}${orderNo}号`];
    // a paid fee doesn't change with the doctor
    const isFeeOpen = !this.props.booking?.payStatusV2;
    // Tests pay and not the amount, so a fee of 0 still gets formatted.
    const fee = isFeeOpen && pay ? KIVUtils.formatPriceWithRMB(pay.fee, false) : undefined;
    return [
      ["就诊时间", time.filter(Boolean).join("，")],
      ["初复诊", revisitStatus === RegistrationRevisitStatus.again ? "复诊" : "初诊"],
      ["挂号费", fee],
    ].map(
      ([title = "", content]) =>
        content && (
          <ListSettingItem key={title} title={title} content={content} bottomLine style={{ paddingHorizontal: 0 }} />
        ),
    );
  }

  override render(): ReactNode {
    const { doctorInfo } = this;
    const { consultantInfo } = this.state;
    const row = (title: string, content: string | undefined, onClick: () => void, bottomLine: boolean) => (
      <ListSettingItem
        title={title}
        content={content}
        contentHint="请选择"
        itemStyle={ListSettingItemStyle.expandIcon}
        bottomLine={bottomLine}
        style={{ paddingHorizontal: 0 }}
        onClick={onClick}
      />
    );
    const doctor = [doctorInfo?.doctorName, doctorInfo?.departmentName].filter(Boolean).join("，");
    const content = (
      <View style={{ paddingTop: Sizes.dp8 }}>
        {row("医生", doctor, () => void this.chooseDoctor(), true)}
        {this.renderVisit()}
        {row("咨询师", consultantInfo?.employeeName, () => void this.chooseConsultant(), false)}
      </View>
    );
    const button = new DialogButtonBuilder()
      .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: () => KIVNavigator.pop() })
      .appendButton({ text: "确定", onClick: this.confirm });
    return Object.assign(new DialogBuilder(), { title: "更换医生", content, button }).buildBox();
  }
}
