/*
 * Renders two groups of rows, one for the patient and one for the person who fetches the
 * medicines, both built by the same row builder. The bloc's current state supplies the values, and
 * edits, confirmation, changing the patient and going back are all requested from the bloc. The
 * page itself keeps only the refs of the phone inputs. The promise of the static entry point
 * carries the result to the caller.
 */
import { View } from "@host";
import { createRef, type ReactNode, type RefObject } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { choiceRow, lockedRow, RowGroup, textRow } from "@/base-ui/settings/form-rows";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingRadiosItem } from "@/base-ui/settings/list-setting-radios-item";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PhoneCountryCodeSelectView } from "@/views/phone-country-code";
import { residentIdCard } from "../patient-edit/patient-options";
import { chooseRegion } from "../patient-edit/patient-region";
import { detailsOfIdCard, type PatientDetails } from "../patient-edit/patient-rules";
import {
  JingMaPrescriptionRequiredPageBloc,
  type NarcoticInfo,
  type NarcoticInfoOptions,
  type Person,
} from "./jing-ma-prescription-required-page-bloc";

/** Asks for what a prescription of controlled medicines must say of the patient, and of whoever fetches them. */
export class JingMaPrescriptionRequiredPage extends BaseBlocPage<
  JingMaPrescriptionRequiredPageBloc,
  NarcoticInfoOptions
> {
  /** Answers both people, the patient as stored; nothing when the page is left. */
  static show(options: NarcoticInfoOptions): Promise<NarcoticInfo | undefined> {
    return KIVNavigator.navigateToPage(<JingMaPrescriptionRequiredPage {...options} />);
  }

  /**
   * One ref for each person, because both phone inputs can be on screen together. A ref is
   * attached only while that person's phone row is editable, so its current value can be null.
   */
  private readonly mobileInputs: Record<Person, RefObject<KivTextInput | null>> = {
    patientInfo: createRef(),
    agentInfo: createRef(),
  };

  constructor(props: NarcoticInfoOptions) {
    super(props);
    // rowsOf reads the bloc's state during rendering, so the bloc has to exist before the first
    // render.
    this.bloc = new JingMaPrescriptionRequiredPageBloc(props);
  }

  override getAppBarTitle(): string {
    return "精麻处方必填项完善";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override onBackClick(): void {
    this.bloc.requestBackPage();
  }

  /**
   * The button for changing the patient is hidden only by an explicit false. Callers that omit
   * canChangePatient still get it.
   */
  override renderContent(): ReactNode {
    return (
      <>
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <RowGroup title="患者" rows={this.rowsOf("patientInfo")} />
          <RowGroup title="代办人" rows={this.rowsOf("agentInfo")} />
          <View style={{ height: Sizes.dp16 }} />
        </KivScrollView>
        <ToolBar>
          {this.props.canChangePatient !== false && (
            <ToolBarButtonStyle2 text="更换患者" onClick={() => this.bloc.requestModifyPatient()} />
          )}
          <ToolBarButtonStyle1 text="确定" onClick={() => this.bloc.requestConfirm()} />
        </ToolBar>
      </>
    );
  }

  /**
   * Conditional rows leave false or undefined in the array, for example the region row of the
   * agent, so whatever takes the array must accept such gaps.
   */
  private rowsOf(person: Person): ReactNode[] {
    const { bloc } = this;
    const { currentState: state } = bloc;
    // A person without a card type is treated as having a resident card, which decides both the
    // label and how a typed number is handled.
    const { name, sex, age, mobile, countryCode, idCard, idCardType = residentIdCard, address } = state[person];
    // Until showErrorHint is set, the empty object makes each error undefined, so untouched rows
    // aren't marked.
    const errors = state.showErrorHint ? state.errorsOf(person) : {};
    const isPatient = person === "patientInfo";
    // The lock is decided by oldPatientInfo, not by the value being edited. Otherwise a missing
    // phone number would lock its row after the first typed digit when the right is absent. The
    // agent's rows are never locked.
    const { rights, oldPatientInfo: before } = state;
    /** Missing details can always be added. Changing others takes a right. */
    const mayChange = (detail: "name" | "mobile" | "idCard") => !isPatient || rights[detail] || !before[detail];
    const change = (details: PatientDetails) => bloc.requestChangeDetails(person, details);
    const changeRegion = async () => {
      const region = await chooseRegion(state[person]);
      // Without a chosen region nothing is requested, so the address stays as it was.
      if (region) change(region);
    };
    // For a resident card, the trimmed number goes through detailsOfIdCard and its whole result is
    // sent as the change. Other cards change idCard alone. A locked phone number is shown only as
    // encryptThePhoneNumber returns it.
    return [
      mayChange("name")
        ? textRow("姓名", name, (text) => change({ name: text }), { required: true, maxLength: 40, error: errors.name })
        : lockedRow("姓名", name),
      <ListSettingRadiosItem
        key="性别"
        title="性别"
        starTitle={isPatient}
        options={["男", "女"]}
        check={sex}
        onChanged={(chosen) => this.changeSex(person, chosen)}
      />,
      errors.sex && (
        <KivText
          key="请选择性别"
          style={[TextStyles.t12NR2, { paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp4 }]}
        >
          {errors.sex}
        </KivText>
      ),
      <ListSettingItem
        key="年龄"
        title="年龄"
        starTitle={isPatient}
        content={age?.displayAge}
        contentHint={errors.age ?? "请选择"}
        showErrorBorder={!!errors.age}
        itemStyle={ListSettingItemStyle.expandIcon}
        onClick={() => bloc.requestChangePatientAge(person)}
      />,
      mayChange("idCard")
        ? textRow(
            idCardType === residentIdCard ? "身份证号" : "证件号码",
            idCard,
            (text) => change(idCardType === residentIdCard ? detailsOfIdCard(text.trim()) : { idCard: text.trim() }),
            { required: true, placeholder: "输入身份证号码", maxLength: 18, error: errors.idCard },
          )
        : lockedRow("身份证号", idCard),
      mayChange("mobile")
        ? textRow("手机号", mobile, (text) => change({ mobile: text }), {
            keyboardType: "phone-pad",
            maxLength: 20,
            error: errors.mobile,
            inputRef: this.mobileInputs[person],
            end: <PhoneCountryCodeSelectView code={countryCode} onChange={(code) => change({ countryCode: code })} />,
          })
        : lockedRow("手机号", PatientInfoMethod.encryptThePhoneNumber(mobile)),
      isPatient && choiceRow("所在地区", address?.addressDisplayWithGeo, changeRegion),
    ];
  }

  /**
   * After the sex is chosen, the focus moves on to the phone input, but only for a person with
   * neither an id nor a phone number. Both are read before the change is requested, so the
   * decision rests on the state at the time of the tap.
   */
  private changeSex(person: Person, sex: string): void {
    const { id, mobile } = this.bloc.currentState[person];
    this.bloc.requestChangeDetails(person, { sex });
    if (!id && !mobile) this.mobileInputs[person].current?.focus();
  }
}
