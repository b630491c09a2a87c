/*
 * Draws one line of an order with its usage, progress and nurse's buttons. The names and amounts
 * come from the item itself, while progress and the execute button come from `lead`, which for an
 * infusion can be a different medicine. The functions of execute-rules decide what is to be
 * carried out; the bloc from the context adds the payment status and whether the button is
 * enabled. The small helpers give nothing for empty content, so a plain item stays a short row.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { ToothCross } from "@/base-ui/widgets/tooth/tooth-cross";
import { ChargeFormItemStatus } from "@/charge/data/charge-codes";
import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import { ExecuteChargeStatusView } from "@/charge/view/execute-charge-status-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { plasterHerbsText } from "@/outpatient/orders/line-texts";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicineTitle } from "@/views/medicine-title";
import { AstItemView, ItemExecutableButton } from "./execute-buttons";
import { useExecuteBloc } from "./execute-context";
import { executableParts, needExecutive, productIsExecuteItem, totalCount } from "./execute-rules";

interface Props {
  formItem: ChargeFormItem;
  /**
   * The first row has no line above it.
   */
  isFirst: boolean;
  /** the number of the infusion, only on its first medicine */
  groupNo?: number | undefined;
  /**
   * The item whose progress and button the row shows: usually its own. The last medicine of an infusion has those of the
   * whole infusion, the others have none.
   */
  lead: ChargeFormItem | undefined;
  /** false if the card already shows the payment status of all its lines */
  showsStatus?: boolean;
  /** Whether it isn't part of a prescription. */
  isProduct?: boolean;
}

/** Empty if the item was refunded before anybody began with it. */
function progressOf(item: ChargeFormItem): string {
  // With 3 of 10 done this gives 已执行3/10次. If the same item is refunded, the total counts as 0 and
  // 已执行3次 remains.
  const { executedUnitCount: done = 0, status } = item;
  const all = status === ChargeFormItemStatus.refunded ? 0 : totalCount(item);
  // Also met by a prescribed medicine without an `executedTotalCount`, whose total is 0. Without
  // this branch it would read 3/0.
  if (all === 0) return done > 0 ? `已执行${done}次` : "";
  return `已执行${done}/${NumberUtils.formatMaxFixed(all)}次`;
}

/** An item with the nurse's buttons. */
export function ExecuteItemRow({
  formItem: item,
  isFirst,
  groupNo,
  lead,
  showsStatus = true,
  isProduct = false,
}: Props): ReactNode {
  const state = useExecuteBloc().currentState;
  // Lines of a prescription always count as nurses' work. A product does only if it is a package
  // or of a type that is carried out; one that is merely handed over gets neither progress nor an
  // execute button, even if it has a `lead`.
  const isForNurses = !isProduct || item.isPackage || productIsExecuteItem(item.productType, item.productSubType);
  // For a package these are its executable children, for another item the lead itself or nothing.
  // Without a `lead` the list is empty, which hides the progress of the inner medicines of an
  // infusion.
  const parts = isForNurses && lead ? executableParts(lead) : [];
  // Always the amount of this item and not of `lead`, as each medicine of an infusion has its own.
  const amount = `${NumberUtils.formatMaxFixed(item.unitCount ?? 0)}${item.displayUnit}`;
  // The column for the infusion number is kept for each item with a `groupId`, even if `groupNo`
  // is missing, so that the names below the first one stay aligned. The skin test belongs to the
  // single medicine and gets `item`, whereas the execute button gets `lead`. `needExecutive`
  // decides whether that button is there, `canExecute` only whether it is enabled.
  return (
    <View
      style={{
        ...(!isFirst && KIVStyles.topLine),
        flexDirection: "row",
        gap: Sizes.dp8,
        minHeight: Sizes.dp44,
        paddingVertical: Sizes.dp11,
      }}
    >
      {item.groupId ? (
        <KivText style={[TextStyles.t14NT3, { width: Sizes.dp16, lineHeight: Sizes.dp22 }]}>{groupNo ?? ""}</KivText>
      ) : null}
      <View style={{ flex: 1 }}>
        <MedicineTitle name={item.displayName} spec={isProduct && item.goodsInfo?.packageSpec}>
          <KivText style={TextStyles.t14NT3}>{amount}</KivText>
          {showsStatus && <ExecuteChargeStatusView chargeStatus={state.paymentOf(item)} showChargedStatus />}
        </MedicineTitle>
        <Note text={joinTexts([item.displayUsageInfo(), item.remark])} />
        <Note text={plasterHerbsText(item)} />
        {item.toothNos?.length ? (
          <View style={{ marginVertical: Sizes.dp4 }}>
            <ToothCross toothNos={item.toothNos} />
          </View>
        ) : null}
        <Acupoints item={item} />
        {item.isPackage
          ? parts.map((part) => <Note key={part.id} text={`${part.displayName}　${progressOf(part)}`} />)
          : lead && parts.length > 0 && <Note text={progressOf(lead)} />}
      </View>
      <View style={{ ...KIVStyles.rowAlignCenter, alignSelf: "center", gap: Sizes.dp8 }}>
        <AstItemView formItem={item} />
        {isForNurses && lead && needExecutive(lead) && (
          <ItemExecutableButton formItem={lead} isExecutable={state.canExecute(lead)} />
        )}
      </View>
    </View>
  );
}

/**
 * Callers pass texts unchecked and rely on this to leave out empty ones, such as the progress of
 * an item refunded before it was begun.
 */
const Note = ({ text }: { text: string }): ReactNode =>
  text ? <KivText style={TextStyles.t14NT2}>{text}</KivText> : null;

/**
 * Point names can repeat, so the index serves as key. An empty position or name is filtered out
 * before joining, which avoids a dangling separator.
 */
const Acupoints = ({ item: { acupoints = [] } }: { item: ChargeFormItem }): ReactNode =>
  acupoints.length > 0 && (
    <GridView
      crossAxisCount={2}
      crossAxisSpacing={Sizes.dp16}
      mainAxisSpacing={Sizes.dp8}
      style={{ marginVertical: Sizes.dp6 }}
    >
      {acupoints.map(({ position = "", name = "" }, index) => (
        <KivText key={index} style={TextStyles.t14NT2} numberOfLines={1}>
          {[position, name].filter(Boolean).join("｜")}
        </KivText>
      ))}
    </GridView>
  );
