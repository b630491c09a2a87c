/*
 * Draws one line of a dispensing sheet from facts that were worked out beforehand, and keeps no
 * state of its own. A tap on the row asks the bloc to toggle the item, while a tap on the amount
 * goes to changeCount; the row shows the outcome once its parent passes new facts. A shortage adds
 * a hint whose tap opens the list of batches. The item itself is passed along for these calls, not
 * as the source of the texts in the row, apart from the tips in the hint.
 */
import { View } from "@host";
import { memo, type ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";
import { MedicineTitle } from "@/views/medicine-title";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import type { DrugInvoicePageBloc } from "../bloc/drug-invoice-page-bloc";
import { changeCount } from "./amount-dialogs";
import type { LineFacts } from "./line-facts";
import { PharmacyInsufficientBatchInventoryDialog } from "./pharmacy-insufficient-batch-inventory-dialog";

/** Everything that can change is passed as plain values, because the records are changed in place. */
export const MedicineRow = memo(function MedicineRow({
  bloc,
  item,
  isFirst,
  ...facts
}: LineFacts & { bloc: DrugInvoicePageBloc; item: DispensingFormItem; isFirst: boolean }): ReactNode {
  // The memo compares props one by one, and item stays the same object after a change in place. A
  // new text or flag therefore has to become a field of LineFacts and be taken from here; if it
  // were read from item, the row could keep showing the old value.
  const { name, spec, note, amount, price, tag, tagColor, isChecked, isLocked, isShort, isEditable } = facts;
  // An undefined isChecked leaves out the check box, while false draws an empty one. The row's
  // vertical padding of dp11 matches the negative margins in Amount, so the tap area of the amount
  // reaches the row's edges; change both together.
  return (
    <KivView
      airTestKey={name}
      style={{
        flexDirection: "row",
        gap: Sizes.dp12,
        ...(!isFirst && KIVStyles.topLine),
        minHeight: Sizes.dp44,
        paddingVertical: Sizes.dp11,
      }}
      onClick={isLocked ? undefined : () => bloc.requestToggleItemSelect(item)}
    >
      {isChecked !== undefined && (
        <View style={{ marginTop: Sizes.dp1 }}>
          <ChargeCheckMark isChecked={isChecked} isLocked={isLocked} />
        </View>
      )}
      <View style={{ flex: 1 }}>
        <MedicineTitle name={name} spec={spec}>
          {tag ? <StatusTag text={tag} color={tagColor} /> : null}
        </MedicineTitle>
        {note ? <KivText style={[TextStyles.t14NT2, { wordBreak: "keep-all" }]}>{note}</KivText> : null}
        {isShort && <ShortageHint item={item} />}
      </View>
      <View style={{ alignItems: "flex-end" }}>
        <Amount text={amount} onClick={isEditable ? () => void changeCount(bloc, item) : undefined} />
        {price ? <KivText style={TextStyles.t14NT3}>{price}</KivText> : null}
      </View>
    </KivView>
  );
});

/** A quantity with a larger area for tapping, which doesn't change the layout. */
export const Amount = ({ text, onClick }: { text: string; onClick?: (() => void) | undefined }): ReactNode => (
  <KivView
    airTestKey={onClick && `修改${text}`}
    style={{
      alignItems: "flex-end",
      minWidth: Sizes.dp44,
      marginVertical: -Sizes.dp11,
      paddingVertical: Sizes.dp11,
    }}
    onClick={onClick}
  >
    <KivText style={onClick ? TextStyles.t16NM : TextStyles.t16NT1}>{text}</KivText>
  </KivView>
);

/** A warning that there isn't enough in stock. A tap shows the batches. */
export const ShortageHint = ({ item, name = "" }: { item: DispensingFormItem; name?: string }): ReactNode => (
  <KivView
    style={{ alignSelf: "flex-start", marginVertical: -Sizes.dp8, paddingVertical: Sizes.dp8 }}
    onClick={() => void PharmacyInsufficientBatchInventoryDialog.show(item)}
  >
    <KivText style={TextStyles.t14NY1}>{name + (item.stockInfo.tips ?? "库存不足")}</KivText>
  </KivView>
);
