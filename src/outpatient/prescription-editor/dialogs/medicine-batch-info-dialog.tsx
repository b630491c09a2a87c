/*
 * Shows a read-only panel of medicines, each with its amount, maker, price and the batches it is
 * taken from. The data goes one way, from the list given to show through one block for each
 * medicine to one row for each batch, and nothing is answered when the panel closes. A medicine's
 * unit is handed down to its batches, so both amounts are written alike.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import type { FormItemBatchInfos } from "@/data/goods/goods-records";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicineTitle } from "@/views/medicine-title";
import type { MedicineBatchInfoList } from "../../data/sheet-records";

/**
 * An unknown count gives an empty text without the unit, so no unit stands alone. A count of 0 is
 * not unknown and is still formatted.
 */
const amount = (count: number | undefined, unit = ""): string =>
  count === undefined ? "" : NumberUtils.formatMaxFixed(count) + unit;

/** Lists medicines with the batches from which they come. */
export function MedicineBatchInfoDialog({ batchList }: { batchList: readonly MedicineBatchInfoList[] }): ReactNode {
  return (
    <View style={{ flex: 1, backgroundColor: Colors.white }}>
      {BottomSheetHelper.createTitleBar("批次信息")}
      <KivScrollView>
        {batchList.map((medicine, index) => (
          <Medicine key={index} {...medicine} />
        ))}
      </KivScrollView>
      <SafeAreaBottomView />
    </View>
  );
}

// Attached to the function itself, so that callers open the panel with
// MedicineBatchInfoDialog.show as they do with the class dialogs. The promise carries no value.
MedicineBatchInfoDialog.show = (batchList: readonly MedicineBatchInfoList[]): Promise<void> =>
  showBottomPanel(<MedicineBatchInfoDialog batchList={batchList} />, { topMaskHeight: pxToDp(160) });

const Medicine = (medicine: MedicineBatchInfoList): ReactNode => {
  // A medicine without a batch list is treated like one with an empty list: both show 没有可用批次. The
  // default stands in for undefined, not for null.
  const { displayName, specifications, manufacturer, count, unit, totalPrice, goodsBatchInfoList = [] } = medicine;
  // The price is compared with undefined, so a total of 0 is still shown. Indexes can serve as
  // keys here because the rows hold no state of their own.
  return (
    <View
      style={{ ...KIVStyles.bottomLine, marginLeft: Sizes.dp16, paddingRight: Sizes.dp16, paddingVertical: Sizes.dp12 }}
    >
      <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
        <View style={{ flex: 1 }}>
          <MedicineTitle name={displayName} spec={specifications} nameStyle={TextStyles.t16MT1} />
        </View>
        <KivText style={TextStyles.t16NT1}>{amount(count, unit)}</KivText>
      </View>
      <View style={{ flexDirection: "row", gap: Sizes.dp8, marginBottom: Sizes.dp4 }}>
        <KivText style={[TextStyles.t14NT3, { flex: 1 }]} numberOfLines={1}>
          {manufacturer}
        </KivText>
        {totalPrice !== undefined && <KivText style={TextStyles.t14NT2}>{KIVUtils.formatPrice(totalPrice)}</KivText>}
      </View>
      {goodsBatchInfoList.length > 0 ? (
        goodsBatchInfoList.map((batch, index) => <Batch key={index} batch={batch} unit={unit} />)
      ) : (
        <KivText style={TextStyles.t14NT2.copyWith({ color: Colors.Y2 })}>没有可用批次</KivText>
      )}
    </View>
  );
};

/**
 * The unit comes from the medicine, as the batch is read for its number, expiry date and count
 * alone.
 */
const Batch = ({ batch, unit }: { batch: FormItemBatchInfos; unit: string | undefined }): ReactNode => {
  const { batchNo, expiryDate, unitCount } = batch;
  // The expiry cell is drawn even without a date, because its flex share keeps the columns of
  // neighbouring rows in line. An empty batch number reads 无批号, just like a missing one.
  return (
    <View style={{ flexDirection: "row", gap: Sizes.dp8, paddingTop: Sizes.dp4 }}>
      <KivText style={[TextStyles.t14NT2, { flex: 1 }]} numberOfLines={1}>
        {batchNo ? `批号 ${batchNo}` : "无批号"}
      </KivText>
      <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>{expiryDate && `效期 ${expiryDate}`}</KivText>
      <KivText style={[TextStyles.t14NT2, { minWidth: Sizes.dp48, textAlign: "right" }]}>
        {amount(unitCount, unit)}
      </KivText>
    </View>
  );
};
