/*
 * Shows what has been ordered on the sheet in the bloc's state and lets the user edit it.
 * `sectionsOf` groups the sheet's lines: the section without `herbs` is split into treatments and
 * goods, and a section with `herbs` gets a card of its own with doses, days and usage. The
 * components keep no state themselves. They read `bloc.currentState` while rendering and pass
 * edits back as requests to the bloc, so `detailData` must be loaded before they are rendered.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { AddButton, SheetCard } from "@/base-ui/panel/sheet-card";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { MedicineUsagePicker } from "@/base-ui/widgets/medicine/medicine-usage-picker";
import { ChineseMedicineUsageDaysKeyboard } from "@/base-ui/widgets/medicine/usage-keyboards";
import type { ChargeForm } from "@/charge/data/charge-records";
import { MoneyRow } from "@/charge/pay/money-row";
import { herbsText, type SheetLine, type SheetSection, sectionsOf } from "@/charge/sheet/page/sheet-sections";
import { hasPharmacies, remarkFieldOf } from "@/charge/utils/line-questions";
import { ChargeFormItemAmountInputView, type RowAction } from "@/charge/view/charge-form-item-amount-input-view";
import { needsNoStock } from "@/data/goods/goods-stock";
import { packageChildrenDisplay, shortSpec } from "@/data/goods/goods-texts";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { ExecuteCreateLinesBloc } from "./execute-create-lines-bloc";

interface Props {
  bloc: ExecuteCreateLinesBloc;
}

/** The cards for everything ordered: treatments, then medicines and goods, then each formula. */
export function ItemCards({ bloc }: Props): ReactNode {
  const { detailData, treatmentChargeForm, doctorDisplayStr, nurseDisplayStr } = bloc.currentState;
  const sections = sectionsOf(detailData!);
  // Takes the first section without `herbs`. If there is none, the list is empty and both the
  // treatment card and the goods card are left out.
  const lines = sections.find(({ herbs }) => !herbs)?.lines ?? [];
  // A line without `goodsInfo` counts as a treatment, and testing that first means `needsNoStock`
  // gets a defined value. A package is put here too, even if its goods need stock.
  const treatments = lines.filter(({ item }) => !item.goodsInfo || needsNoStock(item.goodsInfo) || item.isPackage);
  // The complement of `treatments`, compared by object identity, so a line appears in exactly one
  // of the two cards. A new condition above needs no counterpart here.
  const goods = lines.filter((line) => !treatments.includes(line));
  const choosePeople = () => bloc.requestModifyProductEmployee();
  return (
    <>
      {treatments.length > 0 && (
        <SheetCard title="诊疗项目">
          <Lines bloc={bloc} lines={treatments} />
          {treatmentChargeForm.length > 0 && (
            <View style={KIVStyles.topLine}>
              <MedicalRecordItem title="医生" content={doctorDisplayStr} onClick={choosePeople} />
              <MedicalRecordItem title="护士" content={nurseDisplayStr} onClick={choosePeople} />
            </View>
          )}
        </SheetCard>
      )}
      {goods.length > 0 && (
        <SheetCard title="药品材料">
          <Lines bloc={bloc} lines={goods} />
        </SheetCard>
      )}
      {sections.map((section) => section.herbs && <HerbsCard key={section.key} bloc={bloc} section={section} />)}
      <SheetCard>
        <View style={KIVStyles.rowAlignCenter}>
          <AddButton text="添加项目" onClick={() => bloc.requestAddTreatmentItems()} />
        </View>
      </SheetCard>
    </>
  );
}

/**
 * The key must be unique within a card. It ties a row to its item rather than to its position, so
 * deleting one line doesn't hand its input state to the next. The spread passes on the line's
 * `form` and `item`.
 */
const Lines = ({ bloc, lines }: Props & { lines: readonly SheetLine[] }): ReactNode =>
  lines.map((line) => <Line key={line.item.compareKey()} bloc={bloc} {...line} />);

function Line({ bloc, form, item }: Props & SheetLine): ReactNode {
  const { detailData, currentFocusItem } = bloc.currentState;
  const { goodsInfo } = item;
  // Which property of the item holds the remark depends on the sheet and the item, hence the
  // computed key. The same value decides below whether the menu offers to cancel the remark.
  const remark = item[remarkFieldOf(detailData!, item)];
  // Returns a handler instead of acting at once, so that `changeRemark(false)` in the list of
  // actions sends nothing during rendering.
  const changeRemark = (isDelete: boolean) => () => bloc.requestModifyChargeItemRemark(item, isDelete);
  // The pharmacy is left out for lines of a Chinese prescription, because `HerbsCard` offers that
  // choice once for the whole form. A line with pharmacies but no remark gets three actions here:
  // source, remark, delete. With a remark there are four, since it can then also be cancelled.
  const actions: RowAction[] = [
    ...(hasPharmacies(item) && !form.isChinesePrescription
      ? [{ text: "药品来源", onClick: () => bloc.requestChangeMedicinePharmacy(item) }]
      : []),
    { text: remark ? "修改备注" : "备注", onClick: changeRemark(false) },
    ...(remark ? [{ text: "取消备注", onClick: changeRemark(true) }] : []),
    { text: "删除", isDanger: true, onClick: () => bloc.requestDeleteChargeFormItem(item) },
  ];
  // Focus is compared by identity, so `currentFocusItem` must be the very object from the sheet,
  // not a copy. In `onChange`, a count of `undefined` becomes 0 and the line stays; removing it
  // takes the delete action.
  return (
    <ChargeFormItemAmountInputView
      name={item.displayName}
      spec={goodsInfo && !item.isChineseMedicine ? shortSpec(goodsInfo) : undefined}
      {...(!item.stockInfo(form.pharmacyType).stockEnough && { tag: "库存不足", tagColor: Colors.Y2 })}
      note={joinTexts([item.isPackage && goodsInfo && packageChildrenDisplay(goodsInfo), remark])}
      unitCount={item.unitCount}
      unit={item.displayUnit}
      units={goodsInfo?.sellUnits ?? []}
      price={item._displayTotalPrice}
      isFocused={item === currentFocusItem}
      actions={actions}
      onChange={(count = 0, unit) => bloc.requestChangeChargeFormItem(item, count, unit)}
      onFocus={() => bloc.requestFocusChargeFormItem(item)}
      onEnter={() => bloc.requestContinueOperate()}
    />
  );
}

/**
 * Expects a section whose `herbs` is set and which has at least one line, because the first line
 * stands for the form when the pharmacy is chosen.
 */
function HerbsCard({ bloc, section: { title, lines, herbs } }: Props & { section: SheetSection }): ReactNode {
  // The cast drops `undefined` from the type. It holds because `ItemCards` renders this card only
  // if `section.herbs` is truthy.
  const form = herbs as ChargeForm;
  const { usage, dailyDosage, usageDays } = form.usageInfo ?? {};
  const first = lines[0]!.item;
  // Opens the picker with the present usage, if there is one. Without a choice nothing is sent.
  // The request carries just the field that changes, as do those for the dosage and the days.
  const chooseUsage = async () => {
    const chosen = await MedicineUsagePicker.chooseChineseMedicineUsage(usage ? { name: usage } : undefined);
    if (chosen) await bloc.requestChangeUsage(form, { usage: chosen.name });
  };
  const chooseDosage = async () => {
    const initial = dailyDosage ? { name: dailyDosage } : undefined;
    const chosen = await MedicineUsagePicker.chooseChineseMedicineDailyDosage(initial);
    if (chosen) await bloc.requestChangeUsage(form, { dailyDosage: chosen.name });
  };
  // A dose count of 0 or none is shown as empty text, so that the placeholder appears. In the
  // other direction, "7" becomes 7, while an empty or unreadable text becomes 0 through `|| 0`, so
  // `NaN` never reaches the bloc. The days, by contrast, are passed on as text.
  return (
    <SheetCard title={title} caption={herbsText(form)}>
      <Lines bloc={bloc} lines={lines} />
      <View style={KIVStyles.topLine}>
        <MoneyRow title="剂数">
          <CustomInput
            value={form.doseCount ? String(form.doseCount) : ""}
            unit="剂"
            placeholder="剂数"
            selectTextOnFocus
            customKeyboardBuilder={new NumberKeyboardBuilder()}
            formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(0)]}
            style={{ width: pxToDp(120) }}
            onChange={(text) => bloc.requestChangeDosageCount(form, Number(text) || 0)}
          />
        </MoneyRow>
        <MoneyRow title="服用天数">
          <CustomInput
            type="select"
            value={usageDays ?? ""}
            placeholder="天数"
            customKeyboardBuilder={new ChineseMedicineUsageDaysKeyboard(usageDays)}
            style={{ width: pxToDp(120) }}
            onChange={(text) => bloc.requestChangeUsage(form, { usageDays: text })}
          />
        </MoneyRow>
        <MedicalRecordItem title="用法" content={usage} onClick={chooseUsage} />
        <MedicalRecordItem title="每日剂量" content={dailyDosage} onClick={chooseDosage} />
        {hasPharmacies(first) && (
          <MedicalRecordItem
            title="药品来源"
            content={form.pharmacyName}
            onClick={() => bloc.requestChangeMedicinePharmacy(first)}
          />
        )}
      </View>
    </SheetCard>
  );
}
