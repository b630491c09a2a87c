/*
 * Builds the filter groups for the two requisition lists and turns the ticked items into query
 * fields. The types carry their query values from the start, whereas the receivers are loaded and
 * picked in a panel when their item is tapped, and are stored on the item until the query is made.
 */
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { CommonFilterId, type FilterGroupFields, type FilterItem, Filters } from "@/base-ui/widgets/filter/filters";
import {
  type DepartmentReceiver,
  InventoryReceiveDepartmentUserPanel,
} from "@/base-ui/widgets/filter/receive-department-user-panel";
import { InventoryPharmacyTranModeType } from "@/inventory/inventory-out/data/stock-out-codes";
import { DepartmentAgent } from "@/inventory/orders/data/department-agent";
import { choiceOf, oneOf, periodGroup } from "@/inventory/orders/list/order-filters";
import type { ReceptionQuery } from "../data/inventory-reception-agent";
import { requisitionTypes, returnTypes } from "../data/reception-codes";

export const receptionFilters = (): Filters =>
  Filters.createFilters([
    periodGroup(),
    oneOf("transType", "类型", CommonFilterId.others, [
      ["领用", { type: requisitionTypes.join(), mode: InventoryPharmacyTranModeType.inStoreTransfer }],
      ["退回", { type: returnTypes.join(), mode: InventoryPharmacyTranModeType.outStoreTransfer }],
    ]),
    receiverGroup(),
  ]);

export const revertFilters = (): Filters => Filters.createFilters([periodGroup(), receiverGroup()]);

type FilterQuery = Pick<ReceptionQuery, "type" | "mode" | "toUserId" | "receiveDepartmentId">;

export function filteredBy(filters: Filters): FilterQuery {
  // Both texts below come from the same array in the same order, so the second user belongs to the
  // second department. Without a choice both are undefined.
  const receivers = choiceOf<DepartmentReceiver[]>(filters, "receiveDepartment");
  return {
    ...choiceOf<Pick<FilterQuery, "type" | "mode">>(filters, "transType"),
    toUserId: receivers?.map(({ toUserId }) => toUserId).join(),
    receiveDepartmentId: receivers?.map(({ receiveDepartmentId }) => receiveDepartmentId).join(),
  };
}

function receiverGroup(): FilterGroupFields {
  // The offset of 10 keeps these ids apart from those of the type group, which start at `others`.
  const firstId = CommonFilterId.others + 10;
  const group = oneOf("receiveDepartment", "领用人", firstId, []);
  group.filters?.push({ id: firstId + 1, title: "指定领用人", exclusive: true, asyncChange: pickReceivers });
  return group;
}

async function pickReceivers(item: FilterItem): Promise<FilterItem | undefined> {
  const departments = await loadToOpen(() => DepartmentAgent.getPickingUsers());
  const info = departments && (await InventoryReceiveDepartmentUserPanel.show(departments, item.info));
  // Departments that couldn't be loaded, a closed panel and an empty choice all end here, and the
  // item keeps its earlier `info` and title.
  if (!info?.length) return undefined;
  // Three receivers give the first one's text followed by "等3人"; a single one stands alone.
  const others = info.length > 1 ? `等${info.length}人` : "";
  return Object.assign(item, { info, title: info[0]!._departmentUserStr + others });
}
