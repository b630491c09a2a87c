/*
 * Draws the rows of a herbal form that an outside pharmacy fills, from how it is taken down to
 * where it is sent. Values come from the form's own medical record where it has them and otherwise
 * from the sheet. While the sheet can be edited, a tap runs one of the async helpers below, which
 * opens a picker or dialog and hands the result to the bloc; nothing here writes to the form
 * itself. Two hooks load the usage scopes and the suggested diagnoses, and both ignore failed
 * requests, so the rows are drawn without them.
 */
import { View } from "@host";
import { type ReactNode, useEffect, useState } from "react";
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { StatusTag } from "@/base-ui/views/status-mark";
import type { UsageScopesItem } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { smallestOrderText } from "@/outpatient/air-pharmacy/smallest-order";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { CDSSAgent } from "@/outpatient/data/reference/cdss-agent";
import { recordPages } from "@/outpatient/invoice/bloc/record-pages";
import { ChinesePrescriptionInfoFooter } from "@/outpatient/prescription-editor/page/finished-rate";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { ChargeAgent } from "../../data/charge-agent";
import type { ChargeForm, ChargeInvoiceDetailData } from "../../data/charge-records";
import { computePrescriptionDosageUnitWeight } from "../../utils/herbal-forms";
import type { ChargeInvoicePageBloc } from "../bloc/charge-invoice-page-bloc";
import { sheetPages } from "../bloc/sheet-pages";
import { OrderDelivery } from "./order-delivery";
import { useSheetBloc } from "./sheet-context";

/**
 * Passed to the input dialog as the longest note that can be typed.
 */
const noteLength = 50;
/** milliseconds without typing before diagnoses for a complaint are requested */
const complaintRest = 500;

/**
 * An empty moxDisplayName also falls back to name, and without either the result is an empty text,
 * so callers always get a string.
 */
const nameOf = ({ moxDisplayName, name = "" }: UsageScopesItem): string => moxDisplayName || name;

/** The details that an outside pharmacy needs for a herbal order, and the state of the order. */
export function AirPharmacyPrescriptionForm({ form }: { form: ChargeForm }): ReactNode {
  const bloc = useSheetBloc();
  const { detailData: sheet, canEdit } = bloc.currentState;
  // Undefined until the scopes have arrived. Until then there are no states, so the row for them
  // can't be tapped.
  const scope = useUsageScope(form.usageScopeId);
  const states = scope?.children ?? [];
  // These defaults replace only undefined. A diagnosis that is an empty text on the form stays
  // empty and doesn't bring back the one of the sheet.
  const { diagnosis = sheet?.diagnosis, doctorName = sheet?.doctorName, comment = "" } = form.medicalRecord ?? {};
  // On a sale the form's own complaint is passed over, so the next line takes the one of the
  // sheet.
  const ownComplaint = sheet?.isSale ? undefined : form.medicalRecord?.chiefComplaint;
  const complaint = StringUtils.readable(ownComplaint ?? sheet?.chiefComplaint ?? "");
  // An empty text switches the hook off, so nothing is requested once there is a diagnosis or when
  // the sheet can't be edited.
  const suggestions = useSuggestedDiagnoses(canEdit && !diagnosis ? complaint : "", sheet);
  const state = states.find(({ id }) => id === form.medicineStateScopeId);
  const { finishedRate } = form.vendor__ ?? {};
  const isOrdered = !canEdit && !!form.airPharmacyOrderId;
  // Gives undefined instead of a handler when the sheet is read-only, so the rows get no onClick
  // at all.
  const whileOpen = (edit: () => void) => (canEdit ? edit : undefined);
  return (
    <>
      <UsageRow form={form} canEdit={canEdit} />
      <MedicalRecordItem
        title="药态"
        // granules have one state, which is called the same
        content={joinTexts([...new Set([scope?.name, state && nameOf(state)])], "，")}
        afterContent={!!finishedRate && <ChinesePrescriptionInfoFooter finishedRate={finishedRate} />}
        onClick={states.length > 1 ? whileOpen(() => void chooseState(bloc, form, states)) : undefined}
      />
      {sheet?.isSale && (
        <MedicalRecordItem
          title="开方医生"
          content={doctorName}
          onClick={whileOpen(() => void chooseDoctor(bloc, form))}
        />
      )}
      <MedicalRecordItem
        title="主诉"
        content={complaint}
        onClick={whileOpen(() => void editComplaint(bloc, form, complaint))}
      />
      <MedicalRecordItem
        title="诊断"
        content={diagnosis}
        onClick={whileOpen(() => void editDiagnosis(bloc, form, diagnosis))}
      />
      {suggestions.length > 0 && (
        <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8, paddingBottom: Sizes.dp8 }}>
          {suggestions.map((name) => (
            <KivTag key={name} text={name} onClick={() => bloc.requestUpdateMedicalRecord(form, { diagnosis: name })} />
          ))}
        </View>
      )}
      <MedicalRecordItem
        title="订单备注"
        content={StringUtils.stringBr2N(comment)}
        onClick={whileOpen(() => void editNote(bloc, form, comment))}
      />
      <OrderDelivery form={form} />
      {isOrdered && form.isAirPharmacyNeedPaid !== 1 && (
        <MedicalRecordItem title="物流" content="查看物流信息" onClick={() => bloc.requestCheckExpressInfo(form)} />
      )}
    </>
  );
}

/** How the medicine is taken. While it can be changed, also warns if the order is too small for the pharmacy. */
function UsageRow({ form, canEdit }: { form: ChargeForm; canEdit: boolean }): ReactNode {
  const { usage, dailyDosage, freq, usageLevel, usageDays, requirement } = form.usageInfo ?? {};
  // Worked out again in each render from the form's current doses and weight, so it follows a
  // change of either without state of its own.
  const warning = smallestOrderText({
    isAirPharmacy: true,
    medicineStateScopeId: form.medicineStateScopeId,
    doseCount: form.doseCount,
    chineseSpecType: ChineseMedicineSpecType.typeFromName(form.specification),
    dosageWeight: computePrescriptionDosageUnitWeight(form),
    minimum: form.vendor__?.minimum,
  });
  return (
    <MedicalRecordItem
      title="用法"
      content={joinTexts([usage, dailyDosage, freq, usageLevel, usageDays, requirement], "，") || "无"}
      afterContent={canEdit && warning && <StatusTag text={warning} color={Colors.Y2} />}
    />
  );
}

// ------------------------------------------------------------ what others know

/** What the pharmacy makes from the herbs. Its children are the states in which it can hand the medicine over. */
function useUsageScope(usageScopeId: string | undefined): UsageScopesItem | undefined {
  const [scopes, setScopes] = useState<readonly UsageScopesItem[]>([]);
  // The list is requested once per mount. The lookup below runs in each render, so another
  // usageScopeId needs no new request. If the request fails, the list stays empty and the hook
  // gives undefined.
  useEffect(() => {
    ChargeAgent.getUsageScopes(true).then(setScopes).catchIgnore();
  }, []);
  return scopes.find(({ id }) => id === usageScopeId);
}

/** Diagnoses that match the complaint. Empty without a complaint or if the service can't be reached. */
function useSuggestedDiagnoses(complaint: string, sheet: ChargeInvoiceDetailData | undefined): readonly string[] {
  const [names, setNames] = useState<readonly string[]>([]);
  // The request needs a sex and an age, so a missing or empty sex counts as 男 and a missing age as
  // 0.
  const sex = sheet?.patient?.sex || "男";
  const years = sheet?.patient?.age?.AgeToPoint ?? 0;
  useEffect(() => {
    // Names for the former complaint disappear at once, not only when the new ones arrive;
    // otherwise a tap could pick a diagnosis for the wrong complaint.
    setNames([]);
    if (!complaint) return;
    // Clearing the timer can't stop a request that is already on its way. This flag makes a late
    // answer for an old complaint count for nothing.
    let isWanted = true;
    const timer = setTimeout(() => {
      CDSSAgent.getDiagnosis({ q: complaint, sex, age: years })
        .then(({ list = [] }) => {
          // Entries without a name are dropped before the cut to four, so a list of A, no name, B,
          // C, D, E gives A, B, C, D.
          if (isWanted) setNames(list.flatMap(({ diseaseName }) => diseaseName ?? []).slice(0, 4));
        })
        .catchIgnore();
    }, complaintRest);
    // Runs when the complaint, sex or age changes and on unmount. With a complaint at 0 ms and
    // another at 300 ms, the first timer is cancelled and the only request leaves at 800 ms.
    return () => {
      clearTimeout(timer);
      isWanted = false;
    };
  }, [complaint, sex, years]);
  return names;
}

// ------------------------------------------------------------ what the cashier can change

async function chooseState(bloc: ChargeInvoicePageBloc, form: ChargeForm, states: readonly UsageScopesItem[]) {
  // A sheet that is closed without a choice gives undefined, which the empty array turns into an
  // undefined index.
  const [index] =
    (await showOptionsBottomSheet({
      title: "药态",
      options: states.map(nameOf),
      initialSelectIndexes: [states.findIndex(({ id }) => id === form.medicineStateScopeId)],
    })) ?? [];
  // Compared with undefined because index 0, the first state, is a valid choice that a plain truth
  // test would drop.
  const id = index === undefined ? undefined : states[index]!.id;
  if (id) bloc.requestChangeMedicineState(form, id);
}

async function chooseDoctor(bloc: ChargeInvoicePageBloc, form: ChargeForm) {
  // Closing the page without a choice leaves the doctor as he is. The id and the name are sent
  // together so that they can't drift apart.
  const doctor = await sheetPages.employee({ searchHint: "输入医生姓名或姓名字母搜索" });
  if (doctor) bloc.requestUpdateMedicalRecord(form, { doctorId: doctor.id, doctorName: doctor.name });
}

async function editComplaint(bloc: ChargeInvoicePageBloc, form: ChargeForm, chiefComplaint: string) {
  const text = await recordPages.generalChiefComplaint(chiefComplaint);
  // Undefined means that the page was left without a result. An empty text is passed on, which is
  // how a complaint can be removed.
  if (text !== undefined)
    bloc.requestUpdateMedicalRecord(form, { chiefComplaint: StringUtils.stringN2Br(text).trim() });
}

async function editDiagnosis(bloc: ChargeInvoicePageBloc, form: ChargeForm, before: string | undefined) {
  const diagnosis = await recordPages.diagnosis(before);
  // As with the complaint, an empty diagnosis is passed on and only undefined is ignored.
  if (diagnosis !== undefined) bloc.requestUpdateMedicalRecord(form, { diagnosis });
}

async function editNote(bloc: ChargeInvoicePageBloc, form: ChargeForm, comment: string) {
  // The record keeps line breaks in another form than the dialog edits, so they are converted here
  // and converted back on saving.
  const value = StringUtils.stringBr2N(comment);
  const text = await ShowInputDialog.show({ title: "订单备注", value, maxLength: noteLength, multiline: true });
  // Trimmed before the conversion, while line breaks at either end are still white space and go
  // away too.
  if (text !== undefined) bloc.requestUpdateMedicalRecord(form, { comment: StringUtils.stringN2Br(text.trim()) });
}
