/*
 * Draws a patient's details as two groups of rows and passes what the user enters on to the bloc.
 * The rows read their values from the bloc's current state and send partial details back through
 * update, so the page keeps no patient data of its own, only references to the scroll view and the
 * mobile input. The state decides whether a row is read, changed or locked, while hiddenDetails in
 * the props takes rows out altogether. Saving also runs in the bloc; when it has ended, the page
 * looks at the errors in the state and scrolls to the first one.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { choiceRow, lockedRow, RowGroup, readRow, type TextRowOptions, textRow } from "@/base-ui/settings/form-rows";
import { ListSettingRadiosItem } from "@/base-ui/settings/list-setting-radios-item";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { NumberOnlyFormatter } from "@/base-ui/text-input/formatters";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { PatientSource } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { HiddenDetail } from "@/user-center/reg-and-therapy-config";
import { PhoneCountryCodeSelectView } from "@/views/phone-country-code";
import { type PatientEditOptions, PatientEditPageBloc } from "./patient-edit-page-bloc";
import { ethnicities, idCardTypes, maritalOptions, professions, residentIdCard } from "./patient-options";
import { chooseRegion } from "./patient-region";
import { detailsOfFileNumber, detailsOfIdCard, type PatientDetails, type PatientErrors } from "./patient-rules";
import { PatientSourceTypeSelectDialog } from "./patient-source-type-select-dialog";

/** first and last child of the content, between which the page looks for the row that it scrolls to */
const contentStart = "patient_start";
const contentEnd = "patient_end";

/**
 * Titles of the rows that can show an error, spelled as in mainRows, since savePatientInfo uses
 * them as the names of the children to scroll to. A title changed in one place must be changed in
 * the other. The Record type demands an entry for each key of PatientErrors.
 */
const rowsOfErrors: Record<keyof PatientErrors, string> = { name: "姓名", mobile: "手机号", idCard: "证件号码" };

/** A patient's file. It answers with the patient as stored, or with another one whom the user has put in his place. */
export class PatientDetailEditPage extends BaseBlocPage<PatientEditPageBloc, PatientEditOptions> {
  private readonly scrollView = createRef<KivScrollView>();
  /**
   * Handed to the text row of the mobile number, so it is empty while that row is read or locked.
   * changeSex uses it to move the focus.
   */
  private readonly mobileInput = createRef<KivTextInput>();

  /**
   * The bloc works on copies of the patient, so typing doesn't reach the record in the props.
   * mainRows relies on this when it asks the props whether the patient came with a name.
   */
  constructor(props: PatientEditOptions) {
    super(props);
    this.bloc = new PatientEditPageBloc(props);
  }

  override getAppBarTitle(): string {
    return this.bloc.currentState.isNew ? "新建患者" : "患者资料";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  /**
   * Leaves closing to the bloc, which ignores the request during a save and asks first if there
   * are unsaved changes.
   */
  override onBackClick(): void {
    this.bloc.requestBackPage();
  }

  /**
   * A known file that is being edited but hasn't changed yet shows the button without a handler. A
   * new patient can be saved at once; if details are missing, that try brings up the errors.
   */
  override getRightAppBarIcons(): ReactNode[] {
    const { isEditing, canSave } = this.bloc.currentState;
    if (!isEditing) return [];
    return [<AppBarButton key="save" text="保存" onClick={canSave ? this.savePatientInfo : undefined} />];
  }

  /**
   * The errors are read after the await because the bloc sets them while it handles the event.
   * Without errors, failed is undefined and nothing scrolls.
   */
  private readonly savePatientInfo = async (): Promise<void> => {
    await this.bloc.requestSaveEditInfo();
    const [failed] = Object.keys(this.bloc.currentState.errors) as (keyof PatientErrors)[];
    if (failed) this.scrollView.current?.scrollChildToVisible(rowsOfErrors[failed], contentStart, contentEnd);
  };

  override renderContent(): ReactNode {
    return (
      <>
        <KivScrollView ref={this.scrollView} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <View scrollName={contentStart} style={{ height: Sizes.dp8 }} />
          <RowGroup rows={this.mainRows()} />
          <RowGroup title="更多资料" rows={this.extendedRows()} />
          <View scrollName={contentEnd} style={{ height: Sizes.dp16 }} />
        </KivScrollView>
        {this.renderBottomBar()}
      </>
    );
  }

  /**
   * A new patient gets at most the button for choosing an existing one. A known file that is being
   * read gets the edit button, with the switch button before it if patientSwitchable is set. Once
   * a known file is being edited the bar is gone, so the patient can't be switched in the middle
   * of changes.
   */
  private renderBottomBar(): ReactNode {
    const { isEditing, isNew } = this.bloc.currentState;
    const canSwitch = this.props.patientSwitchable && (isNew || !isEditing);
    if (isEditing && !canSwitch) return null;
    return (
      <ToolBar>
        {canSwitch && (
          <ToolBarButtonStyle2
            text={isNew ? "选择已有患者" : "更换患者"}
            onClick={() => this.bloc.requestChangePatient()}
          />
        )}
        {!isEditing && <ToolBarButtonStyle1 text="编辑资料" onClick={() => this.bloc.requestChangeEditState()} />}
      </ToolBar>
    );
  }

  // ------------------------------------------------------------ rows

  private readonly update = (details: PatientDetails): void => this.bloc.requestUpdatePatient(details);

  /** How a detail shows: to be read, to be changed, or locked while others are changed. */
  private row(title: string, value: string | undefined, mayChange: boolean, change: () => ReactNode): ReactNode {
    // Reading comes before the rights: outside editing they make no difference to the kind of row.
    // change is a function so that the input is built only when it is really shown.
    if (!this.bloc.currentState.isEditing) return readRow(title, value);
    return mayChange ? change() : lockedRow(title, value);
  }

  /**
   * A row for a detail that is plain text; typing in the remark row, for example, sends { remark:
   * text }. The cast hides the real type from the compiler, so a detail that holds an object, such
   * as age, must not be passed here.
   */
  private text(title: string, detail: keyof PatientDetails, options: TextRowOptions, mayChange = true) {
    const value = this.bloc.currentState.patientInfo[detail] as string | undefined;
    const change = (text: string) => this.update({ [detail]: text });
    return this.row(title, value, mayChange, () => textRow(title, value, change, options));
  }

  private choice(title: string, value: string | undefined, choose: () => void, mayChange = true): ReactNode {
    return this.row(title, value, mayChange, () => choiceRow(title, value, choose));
  }

  /** A choice from a sheet of options. */
  private option(
    title: string,
    options: string[],
    value: string | undefined,
    onChosen: (index: number) => void,
    mayChange = true,
  ): ReactNode {
    // The sheet works with indexes, not texts. A value that is missing or not among the options
    // gives -1 as the initial index.
    const choose = async () => {
      const initialSelectIndexes = [options.indexOf(value ?? "")];
      const chosen = await showOptionsBottomSheet({ title: `选择${title}`, options, initialSelectIndexes });
      // Tests the length, not the index, because 0 is a valid choice. Without a choice the old
      // value stays.
      if (chosen?.length) onChosen(chosen[0]!);
    };
    return this.choice(title, value, choose, mayChange);
  }

  /**
   * Without a list of hidden details the comparison gives undefined, so everything is shown.
   */
  private isShown(detail: HiddenDetail): boolean {
    return !this.props.hiddenDetails?.includes(detail);
  }

  /**
   * The row for the type of card is left out when a file without a card number is read; otherwise
   * the default, residentIdCard, would look like a stored detail. The name takes the focus only
   * for a new patient who came without one.
   */
  private mainRows(): ReactNode[] {
    const { bloc } = this;
    const { patientInfo: patient, rights, errors, isNew } = bloc.currentState;
    const { sex, age, birthday, mobile, countryCode, idCard, idCardType } = patient;
    // Without the right to the mobile number, the row shows what encryptThePhoneNumber makes of
    // it. The input appears only with that right, so it can work on the real number.
    const shownMobile = rights.mobile ? mobile : PatientInfoMethod.encryptThePhoneNumber(mobile);
    return [
      this.text(
        "姓名",
        "name",
        { required: true, maxLength: 40, error: errors.name, autoFocus: isNew && !this.props.patient.name },
        rights.name,
      ),
      this.row("性别", sex, true, () => (
        <ListSettingRadiosItem key="性别" title="性别" options={["男", "女"]} check={sex} onChanged={this.changeSex} />
      )),
      this.choice("年龄", age?.displayAge, () => bloc.requestChangePatientAge()),
      this.choice("出生日期", birthday, () => bloc.requestChangePatientBirthday()),
      this.row("手机号", shownMobile, rights.mobile, () =>
        textRow("手机号", mobile, (text) => this.update({ mobile: text }), {
          keyboardType: "phone-pad",
          maxLength: 20,
          error: errors.mobile,
          inputRef: this.mobileInput,
          end: (
            <PhoneCountryCodeSelectView code={countryCode} onChange={(code) => this.update({ countryCode: code })} />
          ),
        }),
      ),
      this.isShown("IdCard") &&
        (idCard || bloc.currentState.isEditing) &&
        this.option(
          "证件类型",
          idCardTypes,
          idCardType ?? residentIdCard,
          (index) => this.update({ idCardType: idCardTypes[index] }),
          rights.idCard,
        ),
      this.isShown("IdCard") &&
        this.row("证件号码", idCard, rights.idCard, () =>
          textRow("证件号码", idCard, (text) => this.update(detailsOfIdCard(text.trim())), {
            maxLength: 18,
            error: errors.idCard,
          }),
        ),
    ];
  }

  /**
   * For a new patient without a mobile number the focus moves on to that input, so that the user
   * can go on typing. If there is a number already, or the file is known, the focus stays where it
   * is.
   */
  private readonly changeSex = (sex: string): void => {
    const { isNew, patientInfo } = this.bloc.currentState;
    this.update({ sex });
    if (isNew && !patientInfo.mobile) this.mobileInput.current?.focus();
  };

  /**
   * The marital status is stored as a value but shown and chosen by its label, hence the search
   * here and the way back by index below. The weight has a reading row of its own to carry the
   * unit: 60 reads as 60kg, and a missing weight stays empty instead of becoming "undefinedkg".
   */
  private extendedRows(): ReactNode[] {
    const { patientInfo: patient, rights, isEditing, isNew } = this.bloc.currentState;
    const { address, patientSource, sn, weight } = patient;
    const marital = maritalOptions.find(({ value }) => value === patient.marital)?.label;
    return [
      this.isShown("Address") && this.choice("所在地区", address?.addressDisplayWithGeo, this.chooseRegion),
      this.isShown("Address") &&
        this.text("详细地址", "addressDetail", {
          placeholder: "如道路、门牌号、小区、楼栋号等",
          maxLength: 500,
          multiline: true,
        }),
      this.isShown("Source") && this.choice("首诊来源", patientSource?.sourceDisplay, this.chooseSource, rights.source),
      this.isShown("Sn") &&
        this.row("档案号", sn, rights.sn, () =>
          textRow("档案号", sn, (text) => this.update(detailsOfFileNumber(text)), {
            keyboardType: "numeric",
            maxLength: 20,
            placeholder: isNew ? "不填则自动编号" : "请输入",
          }),
        ),
      this.isShown("Profession") &&
        this.option("职业", professions, patient.profession, (index) =>
          this.update({ profession: professions[index] }),
        ),
      this.text("工作单位", "company", { maxLength: 100 }),
      isEditing
        ? this.text("体重", "weight", {
            keyboardType: "numeric",
            maxLength: 6,
            formatter: NumberOnlyFormatter(),
            end: <KivText style={TextStyles.t16NT2}>kg</KivText>,
          })
        : readRow("体重", weight && `${weight}kg`),
      this.option(
        "婚姻状态",
        maritalOptions.map(({ label }) => label),
        marital,
        (index) => this.update({ marital: maritalOptions[index]!.value }),
      ),
      this.option("民族", ethnicities, patient.ethnicity, (index) => this.update({ ethnicity: ethnicities[index] })),
      this.text("就诊原因", "visitReason", { maxLength: 200, multiline: true }),
      this.text("备注", "remark", { maxLength: 500, multiline: true }),
    ];
  }

  /**
   * In the body, the plain name means the imported function, not this field, so it doesn't call
   * itself. Without an answer the address stays as it was.
   */
  private readonly chooseRegion = async (): Promise<void> => {
    const region = await chooseRegion(this.bloc.currentState.patientInfo);
    if (region) this.update(region);
  };

  /**
   * Undefined leaves the source alone, while an answer with an empty id means that the patient
   * shall have none. That one is replaced by an empty PatientSource, which removes the source from
   * the file when it is saved.
   */
  private readonly chooseSource = async (): Promise<void> => {
    const source = await PatientSourceTypeSelectDialog.show(this.bloc.currentState.patientInfo.patientSource);
    if (source) this.update({ patientSource: source.id ? source : new PatientSource() });
  };
}
