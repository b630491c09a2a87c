import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import type { ClinicDoctorInfo } from "@/data/employee";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ConsultantList } from "@/user-center/staff-records";
import { DoctorAndConsultantInfo, DoctorOrConsultantType } from "../data/consultation-sheet";
import { handleReserveTimeRange } from "./reserve-time";
import { SelectDoctorConsultantDialog } from "./select-doctor-consultant-dialog";

interface Options {
  /** nothing for whom nobody has named yet */
  patientId?: string | undefined;
  doctorInfo?: ClinicDoctorInfo | undefined;
}

interface Choice {
  doctorInfo?: ClinicDoctorInfo | undefined;
  consultantInfo?: ConsultantList | undefined;
}

/** Settles who sees a patient who is here now. */
export class ConfirmDoctorConstantDialog extends BaseComponent<Options, Choice> {
  override state: Choice = { doctorInfo: this.props.doctorInfo };

  private readonly asking = new OneRequest();

  static show(options: Options): Promise<DoctorAndConsultantInfo | undefined> {
    return showDialog(<ConfirmDoctorConstantDialog {...options} />);
  }

  private readonly chooseDoctor = async (): Promise<void> => {
    const doctorInfo = await SelectDoctorConsultantDialog.show(DoctorOrConsultantType.doctor);
    if (doctorInfo) this.setState({ doctorInfo });
  };

  private readonly chooseConsultant = async (): Promise<void> => {
    const consultantInfo = await SelectDoctorConsultantDialog.show(DoctorOrConsultantType.consultant);
    if (consultantInfo) this.setState({ consultantInfo });
  };

  private readonly confirm = async (): Promise<void> => {
    const { doctorInfo, consultantInfo } = this.state;
    if (!doctorInfo?.doctorId) {
      void Toast.show("请选择医生", { warning: true });
      return;
    }
    const { doctorId } = doctorInfo;
    const revisitStatus = await this.asking.run("正在查询", () => revisitStatusOf(this.props.patientId, doctorId));
    if (!revisitStatus) return;
    const visit = { doctorInfo, consultantInfo, revisitStatus, reserveDate: new Date() };
    KIVNavigator.pop(Object.assign(new DoctorAndConsultantInfo(), visit, { reserveTime: handleReserveTimeRange() }));
  };

  override render(): ReactNode {
    const { doctorInfo, consultantInfo } = this.state;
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
        {row("咨询师", consultantInfo?.employeeName, () => void this.chooseConsultant(), false)}
      </View>
    );
    const button = new DialogButtonBuilder()
      .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: () => KIVNavigator.pop() })
      .appendButton({ text: "确定", onClick: () => void this.confirm() });
    return Object.assign(new DialogBuilder(), { title: "更换医生", content, button }).buildBox();
  }
}

/** Nobody has to wait because it can't be asked for. */
async function revisitStatusOf(patientId: string | undefined, doctorId: string): Promise<RegistrationRevisitStatus> {
  const reply = patientId
    ? await RegistrationAgent.getOutpatientRevisitStatus({ patientId, doctorId }).catchIgnore()
    : undefined;
  return reply?.revisitStatus ?? RegistrationRevisitStatus.first;
}
