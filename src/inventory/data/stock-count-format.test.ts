/*
 * Checks which texts the formatters of a stock count let through unchanged, for goods with
 * different units and opening rules. A row's goods are built from JSON, and the formatted text is
 * compared with the typed one.
 */
import { expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { stockCountFormat } from "./stock-count-format";

vi.mock("@/base-ui/toast/toast");

const capsules = { packageUnit: "盒", pieceUnit: "粒", pieceNum: 24 };
const herb = { subType: GoodsSubType.medicineChinese, packageUnit: "g", pieceUnit: "g", pieceNum: 1 };

test.each([
  ["half a capsule", { ...capsules, dismounting: 1 }, "粒", "2.5", true],
  ["half a box that is opened", { ...capsules, dismounting: 1 }, "盒", "2.5", false],
  ["half a box that is never opened", capsules, "盒", "2.5", true],
  ["a tenth of a milligram", herb, "g", "0.0001", true],
  ["a misprint", capsules, "盒", "12345678", false],
  ["less than nothing", capsules, "盒", "-1", false],
])("%s can be typed as a count or not", (_, members, unit, text, isPossible) => {
  const goods = JsonMapper.deserialize(GoodsInfo, { type: GoodsType.medicine, ...members });
  // Each formatter receives the former text, here empty, and the result of the one before it. For
  // opened goods a box allows 0 decimals, so 2.5 doesn't survive.
  const typed = stockCountFormat(goods, unit).reduce((current, format) => format("", current), text);
  expect(typed === text).toBe(isPossible);
});
