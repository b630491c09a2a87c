/*
 * Draws the cards of an execution sheet: the patient, the treatments and the prescriptions.
 * `OrderSections` drops fees and charged-back lines, sorts the rest by form type and has it drawn
 * by `Rows` or, for Chinese prescriptions, by `Herbs`. The sheet comes from the shared execute
 * bloc, whose state also tells what can be executed.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { isWideScreen, SheetCard } from "@/base-ui/panel/sheet-card";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { ChargeFormItemStatus, ChargeSourceFormType } from "@/charge/data/charge-codes";
import type { ChargeForm } from "@/charge/data/charge-form";
import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import { ExecuteChargeStatusView } from "@/charge/view/execute-charge-status-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { formTypeDisplayName } from "@/pharmacy/data/form-names";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { PatientCardContent } from "@/views/patient/patient-card";
import { isSameInfusion } from "./execute-choice";
import { useExecuteBloc } from "./execute-context";
import { ExecuteItemRow } from "./execute-item-row";
import { leadOf } from "./execute-rules";

/**
 * Needs `detailData` to be loaded, as the assertion takes it for granted.
 */
export function PatientSection(): ReactNode {
  const { patient, doctorName, sellerName, departmentName, diagnosis } = useExecuteBloc().currentState.detailData!;
  // The seller stands in when the doctor's name is missing or empty.
  const opener = joinTexts([doctorName || sellerName, departmentName], " ");
  return (
    <SheetCard>
      {patient?.name ? (
        <PatientCardContent patient={patient} type={HistoryPermissionModuleType.execution} />
      ) : (
        <View style={{ justifyContent: "center", height: Sizes.dp56 }}>
          <KivText style={TextStyles.t16NT3}>未登记患者</KivText>
        </View>
      )}
      {opener ? <MedicalRecordItem title="开单人" content={opener} /> : null}
      {diagnosis ? <MedicalRecordItem title="诊断" content={diagnosis} /> : null}
    </SheetCard>
  );
}

const { infusionPrescription, externalPrescription, westernPrescription, chinesePrescription } = ChargeSourceFormType;
/**
 * The order here is the order of the cards. Forms whose type is neither in this list nor among the
 * fees are shown together as treatments.
 */
const prescriptions = [infusionPrescription, externalPrescription, westernPrescription, chinesePrescription];
/** fees, which nurses don't need to see */
const fees: (ChargeSourceFormType | undefined)[] = [
  ChargeSourceFormType.registration,
  ChargeSourceFormType.consultation,
  ChargeSourceFormType.additional,
  ChargeSourceFormType.decoction,
  ChargeSourceFormType.delivery,
  ChargeSourceFormType.airPharmacy,
];

/**
 * Lines with the status `chargeBack` are hidden. The forms are filtered through this as well, so
 * what is counted and what is drawn agree.
 */
const linesOf = ({ chargeFormItems = [] }: ChargeForm): ChargeFormItem[] =>
  chargeFormItems.filter(({ status }) => status !== ChargeFormItemStatus.chargeBack);

/** Everything ordered: treatments first, then prescriptions that nurses carry out, then others. */
export function OrderSections(): ReactNode {
  // A form left without lines is dropped here, and `PrescriptionCard` relies on that when it takes
  // its first line unchecked.
  const forms = (useExecuteBloc().currentState.detailData?.chargeForms ?? []).filter(
    (form) => !fees.includes(form.sourceFormType) && linesOf(form).length > 0,
  );
  // The lines of several forms merge into one card, so the caption counts lines: two forms with 2
  // and 3 lines give 5项. Prescriptions keep a card per form, numbered if there is more than one of
  // a type.
  const products = forms.filter(({ sourceFormType }) => !prescriptions.includes(sourceFormType!)).flatMap(linesOf);
  return (
    <>
      {products.length > 0 && (
        <SheetCard title="诊疗项目" caption={`${products.length}项`}>
          <Rows items={products} isProduct />
        </SheetCard>
      )}
      {prescriptions.map((type) =>
        forms
          .filter(({ sourceFormType }) => sourceFormType === type)
          .map((form, index, { length }) => (
            <PrescriptionCard key={form.id} form={form} index={length > 1 ? KIVUtils.toChineseNum(index + 1) : ""} />
          )),
      )}
    </>
  );
}

/**
 * The card of a prescription. If all lines of an external treatment have the same payment status, only the title shows
 * it.
 */
function PrescriptionCard({ form, index }: { form: ChargeForm; index: string }): ReactNode {
  const items = linesOf(form);
  const state = useExecuteBloc().currentState;
  const { status } = items[0]!;
  // If three lines of an external treatment share one status, the title shows it and the rows
  // leave it out. If one of them differs, `isTold` is false and the rows show their own.
  const isTold = form.sourceFormType === externalPrescription && items.every((item) => item.status === status);
  return (
    <SheetCard
      title={formTypeDisplayName(form.sourceFormType) + index}
      tools={isTold && <ExecuteChargeStatusView chargeStatus={state.paymentOf(items[0]!)} showChargedStatus />}
    >
      {form.isChinesePrescription ? <Herbs form={form} /> : <Rows items={items} showsStatus={!isTold} />}
    </SheetCard>
  );
}

interface RowsProps {
  items: readonly ChargeFormItem[];
  showsStatus?: boolean;
  isProduct?: boolean;
}

function Rows({ items, showsStatus = true, isProduct = false }: RowsProps): ReactNode {
  const state = useExecuteBloc().currentState;
  return items.map((item, index) => {
    // Finds the lines that share an infusion with this one, in list order. If A and B belong
    // together, A gets the group number and B, the last, gets the lead for the pair, so both
    // appear once per infusion. If nothing matches, the line gets neither.
    const infusion = items.filter((other) => isSameInfusion(item, other));
    return (
      <ExecuteItemRow
        key={item.id}
        formItem={item}
        isFirst={index === 0}
        showsStatus={showsStatus}
        isProduct={isProduct}
        groupNo={item === infusion[0] ? item.groupId : undefined}
        lead={item === infusion.at(-1) ? leadOf(infusion, (one) => state.canExecute(one)) : undefined}
      />
    );
  });
}

function Herbs({ form }: { form: ChargeForm }): ReactNode {
  // Lines that aren't Chinese medicine are left out of the grid. The number of doses below is
  // taken from the first herb and falls back to 1, as with an empty list.
  const herbs = linesOf(form).filter((item) => item.isChineseMedicine);
  return (
    <>
      <GridView
        crossAxisCount={isWideScreen() ? 4 : 3}
        crossAxisSpacing={Sizes.dp16}
        style={{ paddingVertical: Sizes.dp4 }}
      >
        {herbs.map((item) => (
          <View key={item.id} style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4, height: Sizes.dp28 }}>
            <KivText style={[TextStyles.t16NT1, { flexShrink: 1 }]} numberOfLines={1}>
              {item.displayName}
            </KivText>
            <KivText style={TextStyles.t14NT2}>
              {NumberUtils.formatMaxFixed(item.unitCount ?? 0) + item.displayUnit}
            </KivText>
          </View>
        ))}
      </GridView>
      <KivText style={[TextStyles.t14NT2, { ...KIVStyles.topLine, paddingVertical: Sizes.dp11 }]}>
        {joinTexts([`${herbs[0]?.doseCount ?? 1}剂`, form.displayUsageInfo()])}
      </KivText>
    </>
  );
}
