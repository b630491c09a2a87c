/*
 * Shows one row for processing and one for delivery, or nothing when the sheet has neither.
 * ServicesCard takes the sheet from the BLoC's state and sorts its remaining charge forms into the
 * two kinds; processingText words the first row, and Fee sums the prices of the forms it is given
 * and tags refunds. Taps go back to the BLoC, except that processing on a sheet that can't be
 * edited opens a page for settled processing.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { StatusTag } from "@/base-ui/views/status-mark";
import { add } from "@/data/goods/quantities";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { ChargeFormItemStatus, ChargeFormStatus } from "../../data/charge-codes";
import type { ChargeForm } from "../../data/charge-records";
import { isLeftOut } from "../../data/form-preparer";
import { sheetPages } from "../bloc/sheet-pages";
import { useSheetBloc } from "./sheet-context";

/** The card for processing and delivery. */
export function ServicesCard(): ReactNode {
  const bloc = useSheetBloc();
  const { detailData: sheet, canEdit, canDeliver } = bloc.currentState;
  const all = sheet?.chargeForms ?? [];
  // isLeftOut gets the unfiltered list, so it can judge a form against charged-back ones too.
  const forms = all.filter((form) => form.status !== ChargeFormStatus.chargeBack && !isLeftOut(form, all));
  const processing = forms.filter((form) => form.isDecoction);
  const delivery = forms.filter((form) => form.isDelivery);
  const isSent = sheet?.deliveryType__ === 1;
  // Without a sheet both lists are empty and isSent is false, so this return covers that case as
  // well, and the sheet! below relies on it. A sheet marked for delivery keeps its row even if it
  // has no delivery form.
  if (processing.length === 0 && delivery.length === 0 && !isSent) return null;
  const { deliveryInfo } = sheet!;
  // Freight collect puts 到付 in place of the whole Fee, its refund tag included.
  const isCollect = deliveryInfo?.deliveryPayType === DeliveryPayType.freightCollect;
  return (
    <SheetCard>
      {processing.length > 0 && (
        <MedicalRecordItem
          title="加工"
          content={processing.map(processingText).join("；")}
          afterContent={<Fee forms={processing} />}
          onClick={() =>
            canEdit
              ? bloc.requestToggleDecoctionDelivery({ decoction: true })
              : void sheetPages.settledProcessing(sheet!)
          }
        />
      )}
      {(isSent || delivery.length > 0) && (
        <MedicalRecordItem
          title="快递"
          content={joinTexts([deliveryInfo?.deliveryCompany?.name, deliveryInfo?.displayAddress()], "，")}
          afterContent={isCollect ? <KivText style={TextStyles.t16NT1}>到付</KivText> : <Fee forms={delivery} />}
          onClick={canDeliver ? () => bloc.requestUpdateDeliveryInfo() : undefined}
        />
      )}
    </SheetCard>
  );
}

function processingText({ processInfo }: ChargeForm): string {
  const { name, totalProcessCount, processRemark } = processInfo ?? {};
  // A count of 0 or undefined gives false here, not 共0袋.
  return joinTexts([name || "加工", !!totalProcessCount && `共${totalProcessCount}袋`, processRemark], "，");
}

function Fee({ forms }: { forms: readonly ChargeForm[] }): ReactNode {
  const lines = forms.flatMap(({ chargeFormItems }) => chargeFormItems ?? []);
  // The tag depends on lines, the price on forms. One refunded line of two gives 部分退费, two of two
  // give 已退费, and the summed totalPrice is the same in both cases.
  const refunded = lines.filter(({ status }) => status === ChargeFormItemStatus.refunded);
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
      {refunded.length > 0 && (
        <StatusTag text={refunded.length < lines.length ? "部分退费" : "已退费"} color={Colors.R2} />
      )}
      <KivText style={TextStyles.t16NT1}>
        {KIVUtils.formatPrice(add(...forms.map(({ totalPrice }) => totalPrice)))}
      </KivText>
    </View>
  );
}
