/*
 * Decides whether a sheet may be charged, and tells the cashier which lines stand in the way.
 * `show` first brings the stock up to date where a line seems short, then collects lines that are
 * off sale and lines that run short. Goods off sale block the charge; a shortage blocks it or
 * leads to a question, depending on the clinic's settings.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { KivText } from "@/base-ui/views/kiv-text";
import { sellsWithoutStock } from "@/data/goods/inventory-clinic-config";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { batchShortages, disabledItems, refreshGoods, shortItems } from "./unsellable-items";

interface Row {
  name: string;
  reason: string;
}

/**
 * The index serves as key because two rows may have the same name, for example when several lines
 * hold the same goods.
 */
const Rows = ({ rows }: { rows: readonly Row[] }): ReactNode => (
  <View style={{ gap: Sizes.dp8, paddingTop: Sizes.dp4 }}>
    {rows.map(({ name, reason }, index) => (
      <View key={index}>
        <KivText style={TextStyles.t16NT1}>{name}</KivText>
        <KivText style={TextStyles.t14NT3}>{reason}</KivText>
      </View>
    ))}
  </View>
);

/** Lists the lines of a sheet that can't be sold. */
export class StockDisableCheckDialog {
  /**
   * Whether the sheet can be charged. If only the stock is short, the cashier decides, unless the clinic forbids it.
   */
  static async show({ detailData }: { detailData: ChargeInvoiceDetailData }): Promise<boolean> {
    // if this fails, don't let the patient wait: the pharmacy will notice missing goods
    const request = new OneRequest();
    // If the check fails, `late` is undefined and the shortages of batches are left out below,
    // while the checks on the sheet's own data still count.
    const late = await request
      .run("正在核对库存", async () => {
        // The order matters: the refresh writes the current stock into the lines, and
        // `batchShortages` then leaves out those that still seem short. `disabledItems` also has
        // to run after this, because the refresh can change `disableSell`.
        if (shortItems(detailData).length > 0) await refreshGoods(detailData);
        return batchShortages(detailData);
      })
      .catchIgnore();
    if (!request.isAwaited) return false;
    const disabled = disabledItems(detailData).map(({ displayName: name, productId }) => ({
      name,
      reason: productId ? "已停止销售" : "诊所没有此药，请取消勾选",
    }));
    const short = [
      ...shortItems(detailData).map(({ item, tips }) => ({ name: item.displayName, reason: tips })),
      ...(late ?? []).map(({ name, tips }) => ({ name, reason: tips })),
    ];
    // The settings are only needed for a shortage, so a sheet without one doesn't wait for them.
    const config = short.length > 0 ? await userCenter.getInventoryChainConfig().catchIgnore() : undefined;
    const isStockNeeded = !sellsWithoutStock(config);
    if (disabled.length > 0 || (short.length > 0 && isStockNeeded)) {
      // Where shortages are allowed, only the lines that really block are listed. With one line
      // off sale and one short, the cashier sees just the first; the shortage is asked about in
      // the next call, once the first is removed.
      const rows = isStockNeeded ? [...disabled, ...short] : disabled;
      await showConfirmDialog("以下项目不能收费", <Rows rows={rows} />, "返回修改", undefined, "left");
      return false;
    }
    if (short.length === 0) return true;
    const answer = await showQueryDialog("库存不足，仍要收费？", <Rows rows={short} />, "继续收费", "取消", "left");
    return answer === DialogIndex.positive;
  }
}
