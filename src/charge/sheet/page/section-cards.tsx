/*
 * Splits the sheet into sections and draws a card for each, with either one foldable row for a
 * herbal formula or a row per line. A line is a TypedLine while its amount is being typed and a
 * memoized OrderedLine otherwise. Which line is typed is kept in the bloc as focusMedicineItem, so
 * a tap only sends a request, and the render that follows swaps the row. Texts, prices and check
 * boxes are derived from the bloc's state in each render; only whether a formula is unfolded is
 * kept here.
 */
import { View } from "@host";
import { memo, type ReactNode, useState } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { MinMaxLimitFormat, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { partnerOf } from "@/data/goods/pharmacy";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import {
  ChargeCheckMark,
  ChargeMedicineListItem,
  type ChargeMedicineListItemProps,
} from "@/views/charge/charge-medicine-list-item";
import type { ChargeForm, ChargeFormItem } from "../../data/charge-records";
import { isHerb } from "../../utils/processing";
import { ChargeFormItemAmountInputView } from "../../view/charge-form-item-amount-input-view";
import { LinePriceFields } from "../../view/line-price-fields";
import type { ChargeInvoicePageBloc, State } from "../bloc/charge-invoice-page-bloc";
import { isSelected } from "../bloc/sheet-state";
import { AirPharmacyPrescriptionForm } from "./air-pharmacy-prescription-form";
import { lineActions } from "./line-actions";
import { choiceOf, formulaTag, lineFacts } from "./line-facts";
import { OrderDelivery } from "./order-delivery";
import { useSheetBloc } from "./sheet-context";
import { herbNames, herbsText, type SheetLine, type SheetSection, sectionsOf, sumOf } from "./sheet-sections";

/** The cards with everything that is charged. */
export function SectionCards(): ReactNode {
  const bloc = useSheetBloc();
  const { detailData: sheet } = bloc.currentState;
  // Draws nothing until the sheet is loaded. The section's key lets React keep a card, and with it
  // an unfolded formula, when the sheet changes.
  return sheet && sectionsOf(sheet).map((section) => <SectionCard key={section.key} section={section} />);
}

function SectionCard({ section }: { section: SheetSection }): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { title, lines, herbs } = section;
  // The set names each partner once: three lines from two forms with the same vendor give one
  // name. The form's own vendor name goes before what partnerOf derives.
  const partners = new Set(lines.map(({ form }) => form.vendor__?.vendorName ?? partnerOf(form)));
  // AirPharmacyPrescriptionForm already contains the delivery, so OrderDelivery is added only for
  // the other herbal forms. In a section without herbs, lines that the cashier has added stay open
  // for typing even without the focus, as long as they can be edited.
  return (
    <SheetCard title={title} caption={joinTexts([...partners], "，")} tools={<SectionTools section={section} />}>
      {herbs ? (
        <>
          <HerbsRow form={herbs} />
          {herbs.isAirPharmacy ? <AirPharmacyPrescriptionForm form={herbs} /> : <OrderDelivery form={herbs} />}
        </>
      ) : (
        lines.map(({ form, item }) =>
          state.canEditItem(item) && (item.localAdd || item === state.focusMedicineItem) ? (
            <TypedLine key={item.compareKey()} item={item} />
          ) : (
            <OrderedLine
              key={item.compareKey()}
              bloc={bloc}
              form={form}
              item={item}
              {...rowOf(state, { form, item })}
            />
          ),
        )
      )}
    </SheetCard>
  );
}

/** The right end of a card's title: a button for the batches, and the price. */
export function SectionTools({ section }: { section: SheetSection }): ReactNode {
  const bloc = useSheetBloc();
  // The number of kinds is put before the price, such as 3种，, and is left out when it is 0 or
  // missing.
  const { lines, kinds } = section;
  // Lines of one form share the same object, so lines from the forms A, A and B give the two forms
  // A and B, and no form is requested twice.
  const forms = [...new Set(lines.map(({ form }) => form))];
  const hasBatches = lines.some(({ item }) => item.chargeFormItemBatchInfos?.length);
  return (
    <>
      {hasBatches && <TextButton text="批次" onClick={() => bloc.requestCheckGoodsBatchInfo(forms)} />}
      <KivText style={TextStyles.t16NT1}>
        {(kinds ? `${kinds}种，` : "") + KIVUtils.formatAmount(sumOf(section))}
      </KivText>
    </>
  );
}

const TextButton = ({ text, onClick }: { text: string; onClick(): void }): ReactNode => (
  <KivButton
    text={text}
    textStyle={TextStyles.t14NM}
    style={{ height: Sizes.dp40, padding: 0, paddingHorizontal: Sizes.dp8 }}
    onClick={onClick}
  />
);

// ------------------------------------------------------------ what the doctor has ordered

interface RowFacts extends Omit<ChargeMedicineListItemProps, "onClick"> {
  /**
   * Whether a tap on the row includes or excludes the line. OrderedLine turns it into a handler
   * and doesn't pass it on.
   */
  canToggle: boolean;
  /** Whether its amount and price can be changed by typing. */
  canType: boolean;
}

/**
 * A row is drawn again only if one of its props differs, and form and item stay the same objects
 * after a change. A new fact that a row should react to must therefore be added to this result, or
 * the row keeps showing the old one. Typing needs a line that is selected, and is never offered
 * for registrations or for what patients bring themselves.
 */
const rowOf = (state: State, { form, item }: SheetLine): RowFacts => ({
  ...lineFacts(state, form, item),
  ...choiceOf(state, [item]),
  canToggle: state.canToggleItem(item),
  canType: state.canEditItem(item) && isSelected(item) && !item.isRegistration && !item.isSelfProvided,
});

/** Everything that can change is passed as plain values, because the records are changed in place. */
const OrderedLine = memo(function OrderedLine({
  bloc,
  form,
  item,
  canToggle,
  canType,
  ...facts
}: RowFacts & SheetLine & { bloc: ChargeInvoicePageBloc }): ReactNode {
  // The handlers are made inside the row. If the parent passed them, they would be new functions
  // in each render and memo would never skip a row.
  const toggle = () => bloc.requestToggleChargeItem(form, item);
  const type = () => bloc.requestChangeFocusMedicineItem(item, true);
  return (
    <ChargeMedicineListItem {...facts} onClick={canToggle ? toggle : undefined} onEdit={canType ? type : undefined} />
  );
});

/** A formula is shown as one row, which can be opened to see the herbs. */
function HerbsRow({ form }: { form: ChargeForm }): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const items = form.chargeFormItems ?? [];
  // The box stands for the whole formula: it is checked if at least one open herb is selected, and
  // locked if none can be toggled. When nothing is open any more, isChecked is undefined and no
  // box is drawn.
  const { isChecked, isLocked = false } = choiceOf(state, items);
  // One line that can be toggled is enough. The request is then made without an item, for the form
  // as a whole.
  const canToggle = items.some((item) => state.canToggleItem(item));
  const tag = formulaTag(state, form);
  // Starts folded, with the names of the herbs in place of their rows.
  const [isUnfolded, setUnfolded] = useState(false);
  const head = (
    <KivView
      airTestKey={herbsText(form)}
      style={{ flexDirection: "row", gap: Sizes.dp12, paddingVertical: Sizes.dp11 }}
      onClick={canToggle ? () => bloc.requestToggleChargeItem(form) : undefined}
    >
      {isChecked !== undefined && (
        <View style={{ marginTop: Sizes.dp1 }}>
          <ChargeCheckMark isChecked={isChecked} isLocked={isLocked} />
        </View>
      )}
      <View style={{ flex: 1 }}>
        <View style={{ flexDirection: "row", alignItems: "center", height: Sizes.dp22, gap: Sizes.dp8 }}>
          <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{herbsText(form) + (tag ? `，${tag}` : "")}</KivText>
          <View style={{ flexDirection: "row", marginRight: -Sizes.dp8 }}>
            {state.canEdit && <TextButton text="改剂数" onClick={() => void changeDoses(bloc, form)} />}
            <TextButton text={isUnfolded ? "收起" : "明细"} onClick={() => setUnfolded(!isUnfolded)} />
          </View>
        </View>
        {!isUnfolded && (
          <KivText style={[TextStyles.t14NT3, { marginTop: Sizes.dp2, wordBreak: "keep-all" }]}>
            {herbNames(form)}
          </KivText>
        )}
      </View>
    </KivView>
  );
  // In a formula a line is typed only while it has the focus. For fees, the overriding values are
  // spread after those of rowOf, since the later props win; the other way round, fees would become
  // selectable and editable.
  const lineOf = (item: ChargeFormItem) =>
    item === state.focusMedicineItem && state.canEditItem(item) ? (
      <TypedLine key={item.compareKey()} item={item} />
    ) : (
      <OrderedLine
        key={item.compareKey()}
        bloc={bloc}
        form={form}
        item={item}
        {...rowOf(state, { form, item })}
        // fees are always charged together with the herbs
        {...(!isHerb(item) && { canToggle: false, isLocked: true, canType: false })}
      />
    );
  return (
    <>
      {head}
      {isUnfolded && items.map(lineOf)}
    </>
  );
}

async function changeDoses(bloc: ChargeInvoicePageBloc, form: ChargeForm): Promise<void> {
  // Starts with the current number of doses, or 1 if there is none. The formatters hold the input
  // to whole numbers from 1 to 999.
  const typed = await ShowInputDialog.show({
    title: "剂数",
    value: String(form.doseCount ?? 1),
    selectTextOnFocus: true,
    customKeyboardBuilder: new NumberKeyboardBuilder(),
    formatter: [PrecisionLimitFormatter(0), MinMaxLimitFormat(1, 999)],
  });
  // A closed dialog gives undefined, which becomes NaN, and an empty text becomes 0. Neither is
  // greater than 0, so both leave the doses alone, while "7" requests 7.
  if (Number(typed) > 0) bloc.requestChangeDosageCount(form, Number(typed));
}

// ------------------------------------------------------------ what the cashier types

/** A line that the cashier has added, or whose amount or price he can change. */
function TypedLine({ item }: { item: ChargeFormItem }): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  // The amount text is taken out because the input view gets the number and the unit separately,
  // so that they can be edited.
  const { amount, ...facts } = lineFacts(state, undefined, item);
  // Compares objects, not ids, so the bloc must hold the very item that is in the sheet.
  const isFocused = state.focusMedicineItem === item;
  // Gives up the focus, which turns an ordered line back into its plain row. Lines that the
  // cashier has added don't get this action, as they stay open in their card without the focus.
  const close = { text: "收起", onClick: () => bloc.requestChangeFocusMedicineItem(item, false) };
  // Leaving the amount empty also gives up the focus. The fields for discount and total price
  // appear only for the focused line and only if it may be bargained over; a missing ratio is
  // shown as 100 percent, which is the undiscounted price.
  return (
    <ChargeFormItemAmountInputView
      {...facts}
      actions={[...(item.localAdd ? [] : [close]), ...lineActions(bloc, item)]}
      scrollName={item.compareKey()}
      unitCount={item.unitCount}
      unit={item.displayUnit}
      units={item.goodsInfo?.sellUnits ?? []}
      goods={item.goodsInfo}
      isFocused={isFocused}
      onChange={(unitCount, unit) => bloc.requestMedicineCountChange(item, unitCount, unit)}
      onFocus={() => bloc.requestChangeFocusMedicineItem(item, true)}
      onLeftEmpty={() => bloc.requestChangeFocusMedicineItem(item, false)}
    >
      {isFocused && state.canBargainItem(item) && (
        <LinePriceFields
          ratio={item.totalPriceRatioPercent ?? 100}
          price={facts.price}
          onDiscountChanged={(discount) => bloc.requestChangeDiscount(item, discount)}
          onTotalPriceChanged={(price) => bloc.requestChangeTotalPrice(item, price)}
        />
      )}
    </ChargeFormItemAmountInputView>
  );
}
