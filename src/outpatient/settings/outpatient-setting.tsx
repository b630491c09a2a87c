/*
 * Shows the settings as radio buttons and checkboxes and passes each change to the sheet's bloc
 * without a save step. The page edits a private copy in place: a handler writes a number or a 0/1
 * switch into it, then `updateConfig` sends a further copy and redraws. Changes to record fields
 * go through `changeFields`, while the treatment and prescription panels write to their own part
 * of the config. The tables at the top drive the panels, so a new choice usually means a new entry
 * there.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { BasePage } from "@/base-ui/pages/base-page";
import { RadioButtonGroup } from "@/base-ui/settings/radio-box";
import { DividerLine } from "@/base-ui/views/dividers";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientConfig, TreatmentUsageMethod } from "@/data/medical-record/field-config";
import { isNotZero } from "@/data/settings/switches";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import type { OutPatientInvoicePageBloc } from "../invoice/bloc/invoice-bloc";

/**
 * The config's type allows undefined here, which has to be stripped before `keyof` can list the
 * fields.
 */
type Fields = NonNullable<OutpatientConfig["currentMedicalRecordConfig"]>;
type ClinicKind = "normal" | "dentistry" | "ophthalmology";

/** The fields of a medical record. `kinds` lists the kinds of clinics that have a field; by default all have it. */
const recordFields: readonly { key: keyof Fields; text: string; kinds?: ClinicKind[] }[] = [
  { key: "symptomTime", text: "发病日期" },
  { key: "presentHistory", text: "现病史" },
  { key: "pastHistory", text: "既往史" },
  { key: "familyHistory", text: "家族史" },
  { key: "allergicHistory", text: "过敏史" },
  { key: "personalHistory", text: "个人史" },
  { key: "obstetricalHistory", text: "月经婚育" },
  { key: "epidemiologicalHistory", text: "流行病史" },
  { key: "physicalExamination", text: "体格检查" },
  { key: "dentistryExaminations", text: "口腔检查", kinds: ["dentistry"] },
  { key: "oralExamination", text: "口腔检查", kinds: ["normal"] },
  { key: "chineseExamination", text: "望闻切诊", kinds: ["normal"] },
  { key: "auxiliaryExaminations", text: "辅助检查" },
  { key: "syndromeTreatment", text: "辨证论治", kinds: ["normal"] },
  { key: "diagnosis", text: "诊断" },
  { key: "syndrome", text: "辨证", kinds: ["normal"] },
  { key: "therapy", text: "治法", kinds: ["normal"] },
  { key: "treatmentPlans", text: "治疗计划", kinds: ["dentistry", "ophthalmology"] },
  { key: "disposals", text: "处置" },
  { key: "doctorAdvice", text: "医嘱", kinds: ["dentistry"] },
  { key: "chinesePrescription", text: "方药", kinds: ["normal"] },
  { key: "prognosis", text: "预后", kinds: ["normal"] },
];

/** Fields that belong to one kind of record. Choosing a kind shows its fields and hides those of the others. */
const kindFields: readonly { label: string; fields: (keyof Fields)[] }[] = [
  { label: "西医", fields: [] },
  { label: "中医", fields: ["chineseExamination", "tongue", "pulse", "syndrome", "therapy"] },
  { label: "口腔", fields: ["oralExamination"] },
];

/**
 * The radio group deals in labels, not values. A choice is found again by its label, so the labels
 * have to differ from each other.
 */
const treatmentUsages = [
  { value: TreatmentUsageMethod.NoUsage, label: "仅数量" },
  { value: TreatmentUsageMethod.DailyTreatment, label: "每天次数和天数" },
  { value: TreatmentUsageMethod.FullUsage, label: "频次、每次用量和天数" },
];

/**
 * `getter` is read to show whether a box is checked, and `key` is written as 0 or 1 when it
 * changes. `as const` keeps both as literal names, so that they can index the prescription config
 * with type checks.
 */
const prescriptionKinds = [
  { key: "westernSwitch", getter: "showWesternSwitch", text: "成药处方" },
  { key: "infusionSwitch", getter: "showInfusionSwitch", text: "输注处方" },
  { key: "chineseSwitch", getter: "showChineseSwitch", text: "中药处方" },
  { key: "externalSwitch", getter: "showExternalSwitch", text: "外治处方" },
] as const;

/**
 * A titled block of the page.
 */
const SettingPanel = ({
  title,
  bottomLine = true,
  children,
}: {
  title: string;
  /**
   * Turning it off drops the margin below as well as the line, which suits the last panel.
   */
  bottomLine?: boolean;
  children: ReactNode;
}): ReactNode => (
  <View style={{ marginBottom: bottomLine ? Sizes.dp20 : 0 }}>
    <KivText style={[TextStyles.t16NT2, { marginBottom: Sizes.dp8 }]}>{title}</KivText>
    {children}
    {bottomLine && <DividerLine style={{ marginTop: Sizes.dp16 }} />}
  </View>
);

/**
 * Three boxes in a row. The item height equals the one in `choiceStyle`, so change both together.
 */
const Choices = ({ children }: { children: ReactNode }): ReactNode => (
  <GridView crossAxisCount={3} itemHeight={Sizes.dp34}>
    {children}
  </GridView>
);

const choiceStyle: StyleProp = { height: Sizes.dp34 };

/** The doctor's settings for the consultation sheet. Every change applies at once. */
export class OutpatientSetting extends BasePage<{ bloc: OutPatientInvoicePageBloc }> {
  /** a copy, because the sheet compares new settings with its own */
  private readonly outpatientConfig = copyOf(this.props.bloc.currentState.outpatientConfig!);

  /**
   * The title depends on `revisit` in a dentistry clinic alone; elsewhere it returns before
   * looking at it. Values other than 1 and 2 get the general title.
   */
  override getAppBarTitle(): string {
    const { revisit } = this.outpatientConfig;
    if (!userCenter.clinic?.isDentistryClinic) return "门诊设置";
    return revisit === 1 ? "初诊设置" : revisit === 2 ? "复诊设置" : "门诊设置";
  }

  /**
   * Dentistry is tested first and wins if a clinic has both flags. Without a clinic the kind is
   * "normal".
   */
  private get clinicKind(): ClinicKind {
    if (userCenter.clinic?.isDentistryClinic) return "dentistry";
    return userCenter.clinic?.isOphthalmologyClinic ? "ophthalmology" : "normal";
  }

  /**
   * Call it after each write to `outpatientConfig`. The bloc gets a new copy each time, so later
   * clicks can't alter a config that it has kept. The explicit render is needed because the config
   * is changed in place.
   */
  private updateConfig(): void {
    this.props.bloc.requestChangeSetting(copyOf(this.outpatientConfig));
    this.requestRender();
  }

  /**
   * Callers pass just the fields that change and rely on this assignment to keep the rest. In the
   * page's test, tongue is still 1 after 诊断 has been switched off.
   */
  private changeFields(fields: Partial<Fields>): void {
    this.outpatientConfig.currentMedicalRecordConfig = fields;
    this.updateConfig();
  }

  /**
   * An arrow function, so that `this` still holds when the radio group calls it.
   */
  private readonly changeRecordType = (label: string): void => {
    // The position in `kindFields` is the number that gets stored: 西医 is 0, 中医 is 1 and 口腔 is 2.
    // Reordering that table would change the meaning of stored settings.
    const type = kindFields.findIndex((kind) => kind.label === label);
    const own = kindFields[type]!.fields;
    // This includes the chosen kind's own fields, so that one pass can set each of them to 1 or 0.
    const others = kindFields.flatMap(({ fields }) => fields);
    // The type has to be written before `changeFields`, which sends the config. The other way
    // round, the sheet would get the new fields with the old type.
    this.outpatientConfig.medicalRecord!.type = type;
    // For 中医, its five fields become 1 and `oralExamination` becomes 0. For 西医, which has no
    // fields of its own, all six become 0. Fields outside `kindFields`, such as the diagnosis,
    // aren't touched.
    this.changeFields(Object.fromEntries(others.map((field) => [field, own.includes(field) ? 1 : 0])));
  };

  /**
   * Dentistry and ophthalmology clinics get no choice of type. A config without a type shows the
   * first one, 西医.
   */
  private renderMedicalRecordType(): ReactNode {
    if (this.clinicKind !== "normal") return null;
    return (
      <SettingPanel title="病历类型">
        <RadioButtonGroup
          labels={kindFields.map(({ label }) => label)}
          picked={kindFields[this.outpatientConfig.medicalRecord?.type ?? 0]?.label}
          onChanged={this.changeRecordType}
        />
      </SettingPanel>
    );
  }

  /**
   * 主诉 is drawn as checked and can't be changed. The filter also keeps the two entries named 口腔检查
   * apart, since no kind of clinic has both. Tongue and pulse have no box here, so on this page
   * they change with the record type alone.
   */
  private renderMedicalRecordItem(): ReactNode {
    const config = this.outpatientConfig.currentMedicalRecordConfig;
    // A field without an entry in the online config counts as not required. A required field that
    // is shown can't be unchecked; a hidden one can still be switched on.
    const isRequired = (key: string) => !!this.outpatientConfig.getCurrentOnlineMedicalRecordConfig(key)?.required;
    return (
      <SettingPanel title="选择需要填写的病历项目">
        <Choices>
          <KivCheckbox text="主诉" check enable={false} style={choiceStyle} />
          {recordFields
            .filter(({ kinds }) => !kinds || kinds.includes(this.clinicKind))
            .map(({ key, text }) => (
              <KivCheckbox
                key={key}
                text={text}
                check={isNotZero(config?.[key])}
                // a hidden field can't be required
                enable={!(isNotZero(config?.[key]) && isRequired(key))}
                style={choiceStyle}
                onChange={(check) => this.changeFields({ [key]: check ? 1 : 0 })}
              />
            ))}
        </Choices>
      </SettingPanel>
    );
  }

  /**
   * A config without `supportInputDays` is looked up as 0. If no entry has the stored value, no
   * label is picked.
   */
  private renderTreatmentType(): ReactNode {
    const treatment = this.outpatientConfig.diagnosisTreatment!;
    return (
      <SettingPanel title="诊疗项目的填写方式">
        <RadioButtonGroup
          style={{ rowGap: Sizes.dp12 }}
          labels={treatmentUsages.map(({ label }) => label)}
          picked={treatmentUsages.find(({ value }) => value === (treatment.supportInputDays ?? 0))?.label}
          onChanged={(chosen) => {
            // The label comes from the same table that filled the group, so the search finds an
            // entry.
            treatment.supportInputDays = treatmentUsages.find(({ label }) => label === chosen)!.value;
            this.updateConfig();
          }}
        />
      </SettingPanel>
    );
  }

  /**
   * Each box switches its own kind of prescription and leaves the others as they are.
   */
  private renderPrescriptionType(): ReactNode {
    const prescription = this.outpatientConfig.prescription!;
    return (
      <SettingPanel title="选择需要的处方类型">
        <Choices>
          {prescriptionKinds.map(({ key, getter, text }) => (
            <KivCheckbox
              key={key}
              text={text}
              check={prescription[getter]}
              style={choiceStyle}
              onChange={(check) => {
                // `prescription` is a part of the page's own copy, so this write is in what
                // `updateConfig` sends.
                prescription[key] = check ? 1 : 0;
                this.updateConfig();
              }}
            />
          ))}
        </Choices>
      </SettingPanel>
    );
  }

  /**
   * For the skin test switch, just 成药处方 can be changed; 输注处方 shows its state but is disabled. It
   * goes without a bottom line because `renderContent` puts it last.
   */
  private renderAstPrescriptionType(): ReactNode {
    const astPrescription = this.outpatientConfig.astPrescription!;
    return (
      <SettingPanel title="选择需要[皮试]开关的处方类型" bottomLine={false}>
        <Choices>
          <KivCheckbox
            text="成药处方"
            check={astPrescription.showWesternSwitch}
            style={choiceStyle}
            onChange={(check) => {
              astPrescription.westernSwitch = check ? 1 : 0;
              this.updateConfig();
            }}
          />
          <KivCheckbox text="输注处方" check={astPrescription.showInfusionSwitch} enable={false} style={choiceStyle} />
        </Choices>
      </SettingPanel>
    );
  }

  override getBackgroundColor(): string {
    return Colors.white;
  }

  override renderContent(): ReactNode {
    return (
      <KivScrollView
        style={{ flex: 1 }}
        contentContainerStyle={{ padding: Sizes.dp16 }}
        showsVerticalScrollIndicator={false}
      >
        {this.renderMedicalRecordType()}
        {this.renderMedicalRecordItem()}
        {this.renderTreatmentType()}
        {this.renderPrescriptionType()}
        {this.renderAstPrescriptionType()}
      </KivScrollView>
    );
  }
}

/** A copy with all parts, which the provider always sets. */
const copyOf = (config: OutpatientConfig): OutpatientConfig => JsonMapper.deserialize(OutpatientConfig, config);
