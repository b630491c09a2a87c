/*
 * Runs the count dialog in a real browser as a drugstore would see it: saving without a batch is
 * refused with a hint, and after a batch is chosen the same count is returned for that batch.
 */
import { Text } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { userCenter } from "@/user-center/user-center";
import { wholeLine } from "../utils/batch-lines";
import { InventoryTaskPopupDialog } from "./inventory-task-popup-dialog";

// Without this, the replaced `clinic` getter would stay in force for later tests in this file.
afterEach(() => vi.restoreAllMocks());

test("a count in a drugstore needs a batch, and is compared with that batch's stock", async () => {
  vi.spyOn(userCenter, "clinic", "get").mockReturnValue({ isDrumelo: true } as never);
  draw(<KIVNavigator initialRoute={{ page: <Text>page</Text> }} />);
  const units = { packageUnit: "盒", pieceUnit: "袋", pieceNum: 10 };
  const goods = JsonMapper.deserialize(GoodsInfo, { id: "g", name: "蒙脱石散", ...units });
  const batchListInfo = [
    { batchId: "1", batchNo: "A1", packageCount: 2 },
    { batchId: "2", batchNo: "B2", packageCount: 5 },
  ];
  // A count of zero is still a count, so the first save fails only for want of a batch.
  const taskGoodItem = wholeLine(goods, batchListInfo).counted({ packageCount: 0 });
  const answer = InventoryTaskPopupDialog.show({ taskGoodItem, batchListInfo, otherLines: [] });
  await tap("保存");
  await expect.element(page.getByText("请选择批次")).toBeVisible();
  await expect.element(page.getByText("不指定批次")).not.toBeInTheDocument();
  await expect.element(page.getByText("商品批次不能为空")).not.toBeInTheDocument();
  await tap("批号B2");
  await tap("保存");
  // Batch 2 has 5 packages of 10 pieces in stock and 0 were counted, so the change is 0 - 50 = -50
  // pieces.
  expect(await answer).toMatchObject({ batchId: "2", changeCount: -50 });
});
