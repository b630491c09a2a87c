import { assignPresent } from "@/common-base-module/merge";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { StoreRooms } from "@/inventory/data/store-rooms";
import { organName } from "@/inventory/orders/data/organ-name";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { InventoryInAgent } from "../data/inventory-in-agent";
import type { InventoryDraft, InventoryMedicineItem } from "../data/stock-in-drafts";
import { InventoryInToOrgan } from "../data/stock-in-orders";
import { purchases } from "../stock-in-rights";

/** The clinics for which a head office can write orders, itself included. */
export async function receivingClinics(): Promise<InventoryInToOrgan[]> {
  return (await ClinicAgent.getChainClinics()).map((row) => {
    const id = row.clinicId ?? row.id;
    return Object.assign(new InventoryInToOrgan(), { id, name: organName({ ...row, id }) });
  });
}

/** The employees who can look the goods over. */
export async function inspectors() {
  const employees = await ClinicAgent.getClinicEmployeesSimpleInfo(true);
  return employees.map((row) => ({ id: row.employeeId ?? row.id, name: row.employeeName ?? row.name }));
}

interface Named {
  id?: string;
  name?: string;
}

/** Adds the name of a record that a draft of the service names by its id alone. */
async function addName(record: Named | undefined, load: () => Promise<readonly Named[]>): Promise<void> {
  if (!record?.id || record.name) return;
  assignPresent(
    record,
    (await load().catchIgnore())?.find(({ id }) => id === record.id),
  );
}

/** The order's store room. A draft of the service may tell only its number, and the clinic may have closed it since. */
const roomOf = ({ pharmacy }: InventoryDraft, rooms: StoreRooms): PharmacyListItem | undefined =>
  rooms.find(pharmacy?.no, purchases) ?? (rooms.writable(purchases).length > 0 ? rooms.roomFor(purchases) : undefined);

/** Takes over the goods as they are now: since the lines were written, they may have got other units or packages. */
export async function refreshGoods(lines: readonly InventoryMedicineItem[]): Promise<void> {
  const goodsIds = [...new Set(lines.flatMap(({ goodsInfo }) => goodsInfo?.id ?? []))];
  if (goodsIds.length === 0) return;
  const found = await GoodsAgent.searchGoodsByIds({ goodsIds }).catchIgnore();
  for (const line of lines) line.goodsInfo = found?.find(({ id }) => id === line.goodsInfo?.id) ?? line.goodsInfo;
}

/** Completes an order that is opened to be written: who receives the goods, and names that a draft lacks. */
export async function completeDraft(draft: InventoryDraft, rooms: StoreRooms): Promise<void> {
  const { clinicId: id, name, shortName } = userCenter.clinic ?? {};
  draft.clinicId ??= id;
  const isOurs = draft.clinicId === id;
  const organ = isOurs ? { id, name, shortName } : { id: draft.clinicId };
  draft.toOrgan ??= Object.assign(new InventoryInToOrgan(), organ);
  if (isOurs && rooms.isKnown) draft.pharmacy = roomOf(draft, rooms);
  await Promise.all([
    refreshGoods(draft.medicines),
    addName(draft.toOrgan, receivingClinics),
    addName(draft.supplier, () => InventoryInAgent.getSupplierList({ clinicId: "" })),
    addName(draft.inspectUser, inspectors),
  ]);
}
