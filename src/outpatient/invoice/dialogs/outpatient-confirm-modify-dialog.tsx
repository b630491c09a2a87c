/*
 * Asks for a last confirmation before a visit is completed or its prescriptions are changed, with
 * a switch for the electronic signature. Both the switch and the 确定 button pass through the same
 * check of the agreement, which may open the terms and post the consent. A switched choice is
 * stored at once, before the dialog closes, so the caller gets just a DialogIndex as the answer
 * and the choice itself through modifyCaStatus.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder, DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";

export interface SignatureOptions {
  detailData: OutpatientInvoiceDetail;
  /** prescriptions carry the doctor's electronic signature */
  prescriptionUseCa: boolean;
  /** the doctor hasn't read its terms yet */
  needShowAgreementPage: boolean;
  /** whether the doctor himself ends the visit; nobody else can agree to the terms */
  isOwnVisit: boolean;
  /** stores each choice */
  modifyCaStatus: (useCa: boolean) => Promise<unknown>;
}

type DialogState = Pick<SignatureOptions, "prescriptionUseCa" | "needShowAgreementPage">;

/**
 * Shows the patient and the diagnosis once more, and asks the doctor whether to sign the prescriptions electronically.
 */
export class OutpatientConfirmModifyDialog extends BaseComponent<SignatureOptions, DialogState> {
  override state: DialogState = {
    prescriptionUseCa: this.props.prescriptionUseCa,
    needShowAgreementPage: this.props.needShowAgreementPage,
  };

  /**
   * Shared by storing and confirming: while it runs, handlePrescriptionUseStatus refuses to close
   * the dialog.
   */
  private readonly storing = new OneRequest();

  static show(options: SignatureOptions): Promise<DialogIndex | undefined> {
    return showDialog(<OutpatientConfirmModifyDialog {...options} />);
  }

  private readonly _getSignatureStatus = async (prescriptionUseCa: boolean): Promise<void> => {
    // Switching off needs no agreement. If it is refused on switching on, nothing is stored and
    // the switch keeps its old position.
    if (prescriptionUseCa && !(await this.hasAgreed())) return;
    try {
      await this.storing.run("正在保存", async () => {
        await this.props.modifyCaStatus(prescriptionUseCa);
        // Set after the store has succeeded. If modifyCaStatus rejects, this line is skipped and
        // the switch still shows the earlier value.
        this.setState({ prescriptionUseCa });
      });
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  };

  private readonly handlePrescriptionUseStatus = async (): Promise<void> => {
    // Closing now could answer the caller before the choice is stored, so the tap is ignored until
    // the request ends.
    if (this.storing.isRunning) return;
    // The signature can be on from the start without the terms having been read, so they are
    // checked here too. A colleague skips the check and can still finish the visit.
    if (this.state.prescriptionUseCa && this.props.isOwnVisit && !(await this.hasAgreed())) return;
    closePageOf(this, DialogIndex.positive);
  };

  /** Nobody can sign electronically before agreeing to the terms. */
  private async hasAgreed(): Promise<boolean> {
    // After a successful agreement this is the quick way out, so the terms don't appear again in
    // the same dialog.
    if (!this.state.needShowAgreementPage) return true;
    if (!this.props.isOwnVisit) {
      void Toast.show("电子签名须由医生本人开启", { warning: true });
      return false;
    }
    const page = latePage(() => import("@/login/document-pages"), "DigitalCertificateServicesProtocolPage");
    // Leaving the page without agreeing gives a falsy result, which counts as a refusal.
    if (!(await KIVNavigator.navigateToPage<boolean>(page))) return false;
    try {
      // The post comes before the flag is cleared. If it fails, the flag stays true and the next
      // attempt opens the terms again.
      await ClinicAgent.postCaSignatureRead(userCenter.employee?.id ?? "");
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      return false;
    }
    this.setState({ needShowAgreementPage: false });
    return true;
  }

  override render(): ReactNode {
    const { detailData } = this.props;
    const button = new DialogButtonBuilder()
      .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: () => KIVNavigator.pop() })
      .appendButton({ text: "确定", onClick: () => void this.handlePrescriptionUseStatus() });
    const title = detailData.isVisited ? "确认修改处方？" : "确认完成接诊？";
    const content = (
      <View style={{ gap: Sizes.dp8, paddingTop: Sizes.dp8 }}>
        <Fact name="患者" text={patientText(detailData)} />
        <Fact name="诊断" text={getDiagnosis(detailData) || "未填写"} />
        <View
          style={{
            ...KIVStyles.rowAlignCenterSpaceBetween,
            ...KIVStyles.topLine,
            marginTop: Sizes.dp8,
            paddingTop: Sizes.dp16,
          }}
        >
          <KivText style={TextStyles.t16NT1}>处方使用电子签名</KivText>
          <KivSwitch
            checked={this.state.prescriptionUseCa}
            onChange={(checked) => void this._getSignatureStatus(checked)}
          />
        </View>
      </View>
    );
    return Object.assign(new DialogBuilder(), { title, content, button }).buildBox();
  }
}

const Fact = ({ name, text }: { name: string; text: string }): ReactNode => (
  <View style={{ flexDirection: "row", gap: Sizes.dp12 }}>
    <KivText style={TextStyles.t16NT2}>{name}</KivText>
    <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{text}</KivText>
  </View>
);

/**
 * Missing parts vanish along with their separator: a name and a sex without an age give 李婉清，女.
 */
const patientText = ({ patient }: OutpatientInvoiceDetail): string =>
  [patient?.name, patient?.sex, patient?.age?.displayAge].filter(Boolean).join("，");

/** Dentists diagnose tooth by tooth. */
function getDiagnosis({ medicalRecord }: OutpatientInvoiceDetail): string {
  if (!userCenter.clinic?.isDentistryClinic) return medicalRecord?.diagnosis ?? "";
  // Infos without a name are dropped, so the joined text has no empty places. Without a medical
  // record the result is empty, and the dialog shows 未填写.
  const names = medicalRecord?.diagnosisInfos.map(({ name }) => name).filter(Boolean) ?? [];
  return names.join(StringUtils.specialComma);
}
