import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { openLate } from "@/base-ui/toast/load-to-open";
import { IconFontView, RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { isNobody, type Patient } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { CrmAgent, type PatientTagsTypeList } from "@/patients/data/crm-agent";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { HiddenDetail } from "@/user-center/reg-and-therapy-config";
import { userCenter } from "@/user-center/user-center";
import { callPatient } from "./call-patient";

export interface PatientCardProps {
  patient?: Patient | undefined;
  /** where the card stands: that area's rights say who sees the whole mobile number */
  type?: HistoryPermissionModuleType | undefined;
  /** for the type `registration` */
  canSeePatientMobileInRegister?: boolean | undefined;
  /** what the patient's file leaves out when it is opened from here */
  hiddenDetails?: readonly HiddenDetail[] | undefined;
  /** Whether another patient can be chosen instead. */
  patientSwitchable?: boolean | undefined;
  /** how often the patient has been here */
  diagnoseCount?: number | undefined;
  /** Marks a missing patient as an error. */
  showErrorHint?: boolean | undefined;
  /** The sheet can't do without the age, which isn't known. */
  lacksAge?: boolean | undefined;
  /** With it the card leads to the chat with the patient. */
  onChat?: (() => void) | undefined;
  /** Opens the patient's file, where the sheet's draft is to have what is written there. */
  whileWriting?: ((open: () => Promise<Patient | undefined>) => Promise<Patient | undefined>) | undefined;
  /** removes a patient who can be switched from the sheet */
  onClear?: (() => void) | undefined;
  /** called with the patient to use from now on; without it the file can't be opened */
  onChange?: ((patient: Patient) => void) | undefined;
}

/** The names of the patient's tags, without those that the clinic has deleted. */
export function tagNamesOf({ tags = [] }: Patient, groups: readonly PatientTagsTypeList[]): string[] {
  const known = groups.flatMap((group) => group.tags ?? []);
  return tags.flatMap(({ tagId }) => known.find(({ id }) => id === tagId)?.name ?? []);
}

/** The patient of a sheet, without a card around it. */
export class PatientCardContent extends BaseComponent<PatientCardProps, { tagGroups: PatientTagsTypeList[] }> {
  override state: { tagGroups: PatientTagsTypeList[] } = { tagGroups: [] };

  override componentDidMount(): void {
    super.componentDidMount();
    const { patient, type, onChange } = this.props;
    const isNew = onChange && isNobody(patient);
    // dentists begin a new sheet with the patient
    if (isNew && type === HistoryPermissionModuleType.outpatient && userCenter.clinic?.isDentistryClinic)
      void this.open();
    void this.loadTags();
  }

  private async loadTags(): Promise<void> {
    const tagGroups = await CrmAgent.getPatientTagsTypeList().catchIgnore();
    if (tagGroups) this.setState({ tagGroups });
  }

  private readonly open = async (): Promise<void> => {
    const { patient, type, canSeePatientMobileInRegister, hiddenDetails, patientSwitchable, whileWriting } = this.props;
    const view = { type, canSeePatientMobileInRegister, hiddenDetails, patientSwitchable };
    const open = () =>
      openLate(
        () => import("@/outpatient/patient-edit/open-patient"),
        ({ openPatient }) => openPatient(patient, view),
      );
    const chosen = await (whileWriting ? whileWriting(open) : open());
    // the patient as the file has him now
    if (chosen) this.props.onChange?.(chosen);
    else this.requestRender();
  };

  override render(): ReactNode {
    const { patient, showErrorHint, onChange } = this.props;
    return (
      <KivView
        airTestKey="患者"
        style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp56, paddingVertical: Sizes.dp6 }}
        onClick={onChange && this.open}
      >
        {patient?.name ? (
          this.renderPatient(patient)
        ) : (
          <KivText style={[showErrorHint ? TextStyles.t16NR2 : TextStyles.t16NT4, { flex: 1 }]}>请选择患者</KivText>
        )}
        {onChange && <RightArrowView />}
      </KivView>
    );
  }

  private renderPatient(patient: Patient): ReactNode {
    const { diagnoseCount, patientSwitchable, showErrorHint, lacksAge, onChat, onClear } = this.props;
    const tagNames = tagNamesOf(patient, this.state.tagGroups);
    const facts = [this.mobileOf(patient), diagnoseCount && `第${diagnoseCount}次就诊`].filter(Boolean);
    return (
      <>
        <View style={{ flex: 1 }}>
          <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
            <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]} numberOfLines={1}>
              {patient.name}
            </KivText>
            <KivText style={TextStyles.t16NT2}>{patient.sex}</KivText>
            {showErrorHint && lacksAge ? (
              <KivText style={TextStyles.t16NR2}>请填写年龄</KivText>
            ) : (
              <KivText style={TextStyles.t16NT2}>{patient.age?.displayAge}</KivText>
            )}
          </View>
          <KivText style={TextStyles.t14NT3}>{facts.join("\u2003")}</KivText>
          {tagNames.length > 0 && (
            <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp4, marginTop: Sizes.dp4 }}>
              {tagNames.map((name) => (
                <StatusTag key={name} text={name} />
              ))}
            </View>
          )}
        </View>
        {onChat && <ContactIcon name="my_message" label="微信沟通" onClick={onChat} />}
        {this.canCall(patient) && (
          <ContactIcon name="phone" label="拨打电话" onClick={() => void callPatient(patient)} />
        )}
        {patientSwitchable && onClear && <ContactIcon name="cross_circle" label="清除患者" onClick={onClear} />}
      </>
    );
  }

  /**
   * Whether the patient can be called. Dialling shows the number, so it takes the right to see it, except on
   * follow-ups.
   */
  private canCall({ mobile }: Patient): boolean {
    return !!mobile && (!this.props.type || PatientInfoMethod.canSeePatientMobile(this.props));
  }

  private mobileOf({ mobile }: Patient): string {
    if (!mobile) return "";
    return PatientInfoMethod.canSeePatientMobile(this.props) ? mobile : PatientInfoMethod.encryptThePhoneNumber(mobile);
  }
}

const ContactIcon = ({ name, label, onClick }: { name: IconName; label: string; onClick: () => void }): ReactNode => (
  <KivView
    airTestKey={label}
    style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44 }}
    onClick={onClick}
  >
    <IconFontView name={name} size={Sizes.dp20} color={Colors.mainColor} />
  </KivView>
);

/** The same content in a card of its own. */
export const KivPatientCardInfoView = (props: PatientCardProps): ReactNode => (
  <KivBasePanel
    panelStyle={{ marginHorizontal: Sizes.dp8, marginTop: Sizes.dp8 }}
    contentStyle={{ paddingHorizontal: Sizes.dp12 }}
  >
    <PatientCardContent {...props} />
  </KivBasePanel>
);
