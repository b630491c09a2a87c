/*
 * Draws the line that sums up a prescription in the editor: its type, the grouping of western
 * medicines, a failed price calculation, the fees, and the count with the total. Everything shown
 * is read from the `State`, and nothing is kept here. Taps only send requests to the bloc, and the
 * line changes when it is drawn with a new state.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { extraFeeTexts } from "../../orders/line-texts";
import type { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";
import type { State } from "../bloc/editor-state";
import { InfoButton } from "./info-button";
import { PsychotropicNarcoticTypeView } from "./psychotropic-narcotic-type-view";

/** What an outside pharmacy charges, part by part. */
function feesOf({ chineseForm, medicinePrice, showTotalPrice }: State): string | undefined {
  // Without a herbal form, or while prices are hidden, the list is empty. The result is then
  // `undefined`, which also leaves out the info button.
  const fees = chineseForm && showTotalPrice ? extraFeeTexts(chineseForm) : [];
  // The price of the medicine is put first only when other fees follow, so two fees give three
  // lines.
  return fees.length > 0 ? [`药费${KIVUtils.formatAmount(medicinePrice)}`, ...fees].join("\n") : undefined;
}

/**
 * A text button of the same height as the count at the end of the line.
 */
const Action = ({ text, onClick }: { text: string; onClick: () => void }): ReactNode => (
  <KivView style={{ ...KIVStyles.centerChild, height: Sizes.dp44 }} onClick={onClick}>
    <KivText style={TextStyles.t14NM}>{text}</KivText>
  </KivView>
);

/** How many medicines there are, and what they cost. A tap shows the batches from which they come. */
export function FormSummary({ bloc, state }: { bloc: BaseMedicineAddPageBloc; state: State }): ReactNode {
  // `isEditGroup` swaps the buttons: during grouping the prescription's type is hidden, and the
  // first button ends the grouping instead of starting it. It takes at least two medicines to see
  // that button.
  const { totalCount, totalPrice, showTotalPrice, calculateFailed, isEditGroup, isWesternPrescription } = state;
  // An empty prescription has no line at all, so its type cannot be chosen from here either.
  if (totalCount === 0) return null;
  const { isChinesePrescription } = state;
  const count = isChinesePrescription ? `共${totalCount}味` : `共 ${totalCount} 种`;
  // Joined to the count further down, as in "共2味，¥12.5" for two herbs. While prices are hidden,
  // the count stands alone.
  const total = isChinesePrescription
    ? KIVUtils.formatPriceWithRMB(totalPrice, false)
    : KIVUtils.formatAmount(totalPrice);
  const fees = feesOf(state);
  // One line with a group is enough to offer the ungrouping, and a `groupId` of 0 counts as a
  // group.
  const hasGroups = state.items.some(({ groupId }) => groupId !== undefined);
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, paddingHorizontal: Sizes.dp20 }}>
      {!isEditGroup && (
        <PsychotropicNarcoticTypeView form={state.formDetail!} onClick={() => bloc.requestSelectPrescriptionType()} />
      )}
      {isWesternPrescription && totalCount > 1 && (
        <Action
          text={isEditGroup ? "完成分组" : "分组"}
          onClick={() => bloc.requestModifyEditGroupState(!isEditGroup)}
        />
      )}
      {isEditGroup && hasGroups && (
        <Action text="取消分组" onClick={() => bloc.requestDeleteWesternMedicineGroupIndex()} />
      )}
      <KivText style={[TextStyles.t14NY1, { flex: 1 }]} numberOfLines={1}>
        {calculateFailed === undefined ? "" : `价格未更新：${errorSummary(calculateFailed)}`}
      </KivText>
      {fees && <InfoButton label="费用明细" text={fees} />}
      <KivView
        style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp4 }}
        onClick={() => bloc.requestCheckGoodsBatchInfo()}
      >
        <KivText style={TextStyles.t14NT2}>{showTotalPrice ? `${count}，${total}` : count}</KivText>
        {state.hasBatches && <IconFontView name="Arrow_Right" size={Sizes.dp14} color={Colors.P1} />}
      </KivView>
    </View>
  );
}
