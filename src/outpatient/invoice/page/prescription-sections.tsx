/*
 * Draws the prescriptions of the open sheet as cards that can be edited, with one component for
 * each kind: western, infusion, Chinese and external. The forms come in as props; everything else
 * is read from the sheet's BLoC, and taps go back to it as requests. For each form canChange
 * decides whether its lines react to a tap and whether its card offers deletion. FormCard gives
 * all kinds the same frame of tags, price and tools, and the imported line components fill it.
 */
import { Image, View } from "@host";
import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { CardTool, CardTools, SheetCard } from "@/base-ui/panel/sheet-card";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { StatusTag } from "@/base-ui/views/status-mark";
import { ChargeFormStatus } from "@/charge/data/charge-codes";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { partnerOf } from "@/data/goods/pharmacy";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import {
  PrescriptionChineseForm,
  type PrescriptionExternalForm,
  type PrescriptionProductForm,
  type PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { smallestOrderText } from "../../air-pharmacy/smallest-order";
import { externalCaption, extraFeeTexts, formTitle, herbalCaption } from "../../orders/line-texts";
import { PsychotropicNarcoticTypeView } from "../../prescription-editor/page/psychotropic-narcotic-type-view";
import type { State } from "../bloc/invoice-state";
import { ExternalLines, HerbalLines, InfusionLines, isRefundedInPart, WesternLines } from "./prescription-lines";
import { TextWithErrorHint } from "./record-cells";
import { useSheetBloc } from "./sheet-context";

/**
 * A status without an entry here gets no tag. The colours are functions, so they are read when a
 * tag is drawn and not when the module loads.
 */
const chargeStates: Partial<Record<ChargeFormStatus, { text: string; color?: () => string }>> = {
  [ChargeFormStatus.charged]: { text: "已收费" },
  [ChargeFormStatus.refunded]: { text: "已退费", color: () => Colors.R2 },
  [ChargeFormStatus.chargeBack]: { text: "已退单", color: () => Colors.R2 },
  [ChargeFormStatus.partCharged]: { text: "部分收费", color: () => Colors.Y2 },
};

/**
 * Has the shape of the entries above, so that ChargeTag can use either. It belongs to no status of
 * its own: it is found by looking at the items.
 */
const someDosesRefunded = { text: "部分退费", color: () => Colors.R2 };

/**
 * Picks one tag by rank: the part-charge flag first, then a partial refund of a Chinese form, then
 * the plain status. A charged Chinese form with one item refunded in part shows 部分退费; with
 * isPartChargeFee set as well it shows 部分收费.
 */
export function ChargeTag({ form }: { form: PrescriptionWesternForm | PrescriptionProductForm }): ReactNode {
  const { isPartChargeFee, chargeStatus } = form;
  // Comes before the flag is looked at: without a status there is no tag, even if isPartChargeFee
  // is set.
  if (!chargeStatus) return null;
  // The instanceof needs a real instance of the class; a plain object with the same fields would
  // skip the refund check. It is also why this form class is imported as a value and the others
  // only as types.
  const isRefunded = form instanceof PrescriptionChineseForm && form.prescriptionFormItems?.some(isRefundedInPart);
  const paid = isRefunded ? someDosesRefunded : chargeStates[chargeStatus];
  const state = isPartChargeFee ? chargeStates[ChargeFormStatus.partCharged] : paid;
  return state ? <StatusTag text={state.text} color={state.color?.()} /> : null;
}

export const Price = ({ price }: { price: number | undefined }): ReactNode => (
  <KivText style={TextStyles.t16NT1}>{KIVUtils.formatAmount(price)}</KivText>
);

/** Whether the doctor can change a form now: nobody else has the sheet or its bill, and it isn't paid. */
export const canChange = (state: State, form: PrescriptionWesternForm): boolean =>
  state.notLockingIsEditing && !state.orderIsLocking && state.isItemCanEdit(form.chargeStatus);

/** As the patient sees it on paper: the picture of the doctor's signature, or the name. */
function HandSign(): ReactNode {
  // Only the doctor's id is taken from the sheet; the name and the picture come from the list. A
  // doctor who isn't in that list leaves no signature.
  const { canUseDoctorList, detailData } = useSheetBloc().currentState;
  const doctor = canUseDoctorList.find(({ doctorId }) => doctorId === detailData?.doctorId);
  if (!doctor) return null;
  // An empty handSign falls through to the name, just like a missing one.
  return doctor.handSign ? (
    <Image src={doctor.handSign} resizeMode="contain" style={{ width: Sizes.dp36, height: Sizes.dp17 }} />
  ) : (
    <KivText style={[TextStyles.t12NT3, { lineHeight: Sizes.dp20 }]}>{doctor.doctorName}</KivText>
  );
}

interface FormCardProps {
  form: PrescriptionWesternForm;
  title: string;
  /**
   * Joined with the text of partnerOf(form) below the same title, so pass only what describes the
   * form itself.
   */
  caption?: string | undefined;
  /** before the price */
  info?: ReactNode;
  children?: ReactNode;
}

/**
 * Asks canChange itself instead of taking a prop. The callers ask the same function with the same
 * state, so the delete tool and the taps on the lines are on or off together.
 */
function FormCard({ form, title, caption, info, children }: FormCardProps): ReactNode {
  const bloc = useSheetBloc();
  // Governs the price and also the divider, which only makes sense between a price and the delete
  // tool.
  const { showTotalPrice } = bloc.currentState;
  const editable = canChange(bloc.currentState, form);
  const tools = (
    <>
      <PsychotropicNarcoticTypeView form={form} />
      <ChargeTag form={form} />
      {info}
      {showTotalPrice && <Price price={form.displayTotalPrice} />}
      {editable && (
        <CardTools>
          {showTotalPrice && <Divider />}
          <CardTool icon="trash" label={`删除${title}`} onClick={() => bloc.requestDeletePrescription(form)} />
        </CardTools>
      )}
    </>
  );
  // The scroll name is the form's keyId, not its position, so it still points to the same
  // prescription after an earlier one is deleted.
  return (
    <View scrollName={form.keyId}>
      <SheetCard title={title} caption={joinTexts([caption, partnerOf(form)], "，")} tools={tools}>
        {children}
      </SheetCard>
    </View>
  );
}

/**
 * Stands after its use in FormCard. That works because the constant is read only when FormCard
 * renders, by which time the module has loaded.
 */
const Divider = (): ReactNode => (
  <View style={{ height: Sizes.dp14, marginLeft: Sizes.dp4, borderLeftWidth: Sizes.dpHalf, borderColor: Colors.P3 }} />
);

/**
 * Makes a props type with a single key: the name "prescriptionForms" gives { prescriptionForms:
 * Form[] | undefined }. The value may be undefined, but the key can't be left out.
 */
type FormViewsProps<Name extends string, Form> = Record<Name, Form[] | undefined>;

export function PrescriptionWesternFormViews({
  prescriptionWesternForms: forms = [],
}: FormViewsProps<"prescriptionWesternForms", PrescriptionWesternForm>): ReactNode {
  const bloc = useSheetBloc();
  // On unless the config says false: a missing config, section or switch counts as true. The flag
  // goes both to the lines and to the edit request, so the two agree on the skin test.
  const showAstCheck = bloc.currentState.outpatientConfig?.astPrescription?.showWesternSwitch ?? true;
  return forms.map((form, index) => {
    // Asked for each form, since the charge status belongs to the form: one sheet can have cards
    // that open beside cards that don't.
    const editable = canChange(bloc.currentState, form);
    return (
      <FormCard key={index} form={form} title={formTitle("西药处方", index, forms.length)}>
        <WesternLines
          form={form}
          check={editable}
          showSkinTest={showAstCheck}
          signature={<HandSign />}
          onClick={editable ? (line) => bloc.requestModifyWesternMedicine(form, line, showAstCheck) : undefined}
        />
      </FormCard>
    );
  });
}

export function PrescriptionInfusionFormViews({
  prescriptionInfusionForms: forms = [],
}: FormViewsProps<"prescriptionInfusionForms", PrescriptionWesternForm>): ReactNode {
  const bloc = useSheetBloc();
  // Infusions have their own switch, with the same default of true. Here it only affects the
  // lines; the edit request doesn't take it.
  const showAstCheck = bloc.currentState.outpatientConfig?.astPrescription?.showInfusionSwitch ?? true;
  return forms.map((form, index) => {
    const editable = canChange(bloc.currentState, form);
    return (
      <FormCard key={index} form={form} title={formTitle("输注处方", index, forms.length)}>
        <InfusionLines
          form={form}
          check={editable}
          showSkinTest={showAstCheck}
          signature={<HandSign />}
          onClick={editable ? (line) => bloc.requestModifyInfusionMedicine(form, line) : undefined}
        />
      </FormCard>
    );
  });
}

/** Shows which fees the price includes besides the herbs. */
function _showIngredientPrice(text: string): void {
  // An empty text opens no dialog. The promise is dropped on purpose with void, as nothing waits
  // for the answer.
  if (text) void showConfirmDialog("", text);
}

export function PrescriptionChineseFormViews({
  prescriptionChineseForms: forms = [],
}: FormViewsProps<"prescriptionChineseForms", PrescriptionChineseForm>): ReactNode {
  const bloc = useSheetBloc();
  return forms.map((form, index) => {
    const editable = canChange(bloc.currentState, form);
    // The fees explain the price, so they are left out when the price is hidden, and the info tool
    // goes with them.
    const fees = bloc.currentState.showTotalPrice ? extraFeeTexts(form) : [];
    // The comparison yields false for an empty list, which React doesn't draw; a bare length would
    // pass on the number 0. Several fees are joined into one text, as in "A、B".
    const info = fees.length > 0 && (
      <CardTool icon="info" label="费用说明" onClick={() => _showIngredientPrice(fees.join("、"))} />
    );
    return (
      <FormCard
        key={index}
        form={form}
        title={formTitle("中药处方", index, forms.length)}
        caption={herbalCaption(form)}
        info={info}
      >
        <HerbalLines
          form={form}
          check={editable}
          signature={<HandSign />}
          onClick={editable ? (line) => bloc.requestModifyChineseMedicine(form, line) : undefined}
        />
        {form.isAirPharmacy && <Delivery form={form} editable={editable} />}
      </FormCard>
    );
  });
}

/** The outside pharmacy, whether the order is too small for it, and where it sends the medicine. */
function Delivery({ form, editable }: { form: PrescriptionChineseForm; editable: boolean }): ReactNode {
  const bloc = useSheetBloc();
  const { id, vendor, vendorName, deliveryInfo, chargeStatus, isAirPharmacy, medicineStateScopeId, doseCount } = form;
  // Worked out anew on each render from the current doses and weight, so the warning follows every
  // edit. The specification is kept as a name and must be turned into its type first. Without a
  // vendor the minimum is undefined.
  const warning = smallestOrderText({
    isAirPharmacy,
    medicineStateScopeId,
    doseCount,
    chineseSpecType: ChineseMedicineSpecType.typeFromName(form.specification),
    dosageWeight: form.computePrescriptionDosageWeight(),
    minimum: vendor?.minimum,
  });
  // The warning appears only while the form can be changed, when the doctor can still act on it.
  // The link to the shipment needs an id to ask with and exactly the charged status: a form that
  // is part charged or refunded doesn't offer it.
  return (
    <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, ...KIVStyles.topLine, minHeight: Sizes.dp36 }}>
      <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>
        {vendorName}
        {editable && warning ? <TextWithErrorHint text={`，${warning}`} error /> : null}
      </KivText>
      {id && chargeStatus === ChargeFormStatus.charged ? (
        <KivText
          style={[TextStyles.t14NM, { paddingVertical: Sizes.dp8 }]}
          onClick={() => bloc.requestCheckExpressInfo(id, deliveryInfo?.deliveryCompany)}
        >
          查看物流
        </KivText>
      ) : null}
    </View>
  );
}

/**
 * External forms pass neither a check, a skin test nor a signature to their lines, only the tap.
 */
export function PrescriptionExternalFormView({
  prescriptionForms: forms = [],
}: FormViewsProps<"prescriptionForms", PrescriptionExternalForm>): ReactNode {
  const bloc = useSheetBloc();
  return forms.map((form, index) => {
    const editable = canChange(bloc.currentState, form);
    return (
      <FormCard
        key={index}
        form={form}
        title={formTitle("外治处方", index, forms.length)}
        caption={externalCaption(form)}
      >
        <ExternalLines
          form={form}
          onClick={editable ? (line) => bloc.requestModifyExternalMedicine(form, line) : undefined}
        />
      </FormCard>
    );
  });
}
