/*
 * Shows what makes up the total of a sheet: one row for each entry of `totalRows(sheet)`, then a
 * text about an owed refund if there is one, then a link to the payment records. Everything comes
 * from the bloc's current state, and the card keeps nothing of its own. Its two buttons only send
 * requests to the bloc.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { ChargeStatus } from "../../data/charge-codes";
import { useSheetBloc } from "./sheet-context";
import { owedRefundText, totalRows } from "./total-rows";

/** The card that shows how the total is calculated. */
export function TotalsCard(): ReactNode {
  const bloc = useSheetBloc();
  const { detailData: sheet, canEdit, canBargain, calculateChargeError } = bloc.currentState;
  // There may be no sheet yet, and the code below reads its members. The hook has to stay above
  // this return, because React needs the same hooks to run on each render.
  if (!sheet) return null;
  // after a failed calculation everybody may remove the reduction, because it may be higher than the price
  const canTakeBack = canEdit && (canBargain || calculateChargeError !== undefined);
  // A missing status, or one whose code is 0, counts as not paid, just as a draft does. The link
  // to the payment records depends on this and also disappears while the order is locked.
  const isPaid = !!sheet.status && sheet.status !== ChargeStatus.draft;
  const owedRefund = owedRefundText(sheet);
  return (
    <SheetCard>
      <View style={{ paddingVertical: Sizes.dp4 }}>
        {totalRows(sheet).map(({ title, amount, isBargain }) => (
          <View key={title} style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp36 }}>
            <KivText style={TextStyles.t16NT2}>{title}</KivText>
            {isBargain && canTakeBack && (
              <KivButton
                text="取消议价"
                textStyle={TextStyles.t14NM}
                style={{ height: Sizes.dp36, padding: 0, paddingHorizontal: Sizes.dp8 }}
                onClick={() => bloc.requestCancelAdjustmentFee()}
              />
            )}
            <KivText style={[TextStyles.t16NT1, { marginLeft: "auto" }]}>{KIVUtils.formatSigned(amount)}</KivText>
          </View>
        ))}
        {!!owedRefund && (
          <KivText style={[TextStyles.t14NT2, { color: Colors.Y2, lineHeight: Sizes.dp36 }]}>{owedRefund}</KivText>
        )}
      </View>
      {isPaid && !sheet.orderIsLocking && (
        <View style={KIVStyles.topLine}>
          <MedicalRecordItem title="收费记录" onClick={() => bloc.requestShowDiscountSummaryDetail()} />
        </View>
      )}
    </SheetCard>
  );
}
