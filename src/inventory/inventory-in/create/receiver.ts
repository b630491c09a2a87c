import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { InventoryClinicConfig } from "@/inventory/data/inventory-clinic-config";
import { organName } from "@/inventory/orders/data/organ-name";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import type { InventoryDraft } from "../data/stock-in-drafts";
import { InventoryInToOrgan } from "../data/stock-in-orders";
import { receivingRooms, takesDeliveries } from "../stock-in-rights";

/** The clinics for which a head office can write orders, itself included. */
export async function receivingClinics(): Promise<InventoryInToOrgan[]> {
  return (await ClinicAgent.getChainClinics()).map((row) => {
    const id = row.clinicId ?? row.id;
    return Object.assign(new InventoryInToOrgan(), { id, name: organName({ ...row, id }) });
  });
}

/**
 * Completes who receives the goods. A draft of the service may name clinic and store room by their numbers alone, and a
 * store room may have been closed since the draft was saved. `here`: the one in which the employee works.
 */
export async function completeReceiver(
  draft: InventoryDraft,
  config: InventoryClinicConfig | undefined,
  here: PharmacyListItem | undefined,
): Promise<void> {
  const { clinicId: id, name, shortName } = userCenter.clinic ?? {};
  draft.clinicId ??= id;
  if (draft.clinicId !== id) {
    const named =
      draft.toOrgan ?? (await receivingClinics().catchIgnore())?.find((clinic) => clinic.id === draft.clinicId);
    if (named) draft.toOrgan = named;
    return;
  }
  draft.toOrgan ??= Object.assign(new InventoryInToOrgan(), { id, name, shortName });
  if (!config) return;
  const rooms = receivingRooms(config);
  const isChosen = ({ no }: PharmacyListItem) => no === draft.pharmacy?.no;
  // a colleague's draft may be for a store room to which the employee doesn't belong
  const chosen = config.isOpenMultiplePharmacy && config.stockedPharmacyList.filter(takesDeliveries).find(isChosen);
  draft.pharmacy = chosen || (rooms.find(({ no }) => no === here?.no) ?? rooms[0]);
}
