/*
 * Lets the user pick the values at the head of a stock-in order. Each choice opens its selection
 * with the draft's present value marked and returns a partial draft to be merged in by the caller,
 * so the draft itself stays untouched if the user cancels. Where one choice invalidates another,
 * the returned changes contain both: a new store room may remove the supplier, and a new
 * purchasing mode may remove the platform.
 */
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { SelectionDialogWithSearch } from "@/base-ui/widgets/selection/selection-dialog-with-search";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { ExtendData, PlatFormType, PurchaseType } from "@/inventory/data/purchase-extension";
import { userCenter } from "@/user-center/user-center";
import { chooseOne } from "../choose-one";
import type { InventoryDraft } from "../data/stock-in-drafts";
import { SupplierSelectList } from "../supplier/supplier-select-list";
import { inspectors, receivingClinics } from "./complete-draft";

type Choice = (
  draft: InventoryDraft,
  rooms: readonly PharmacyListItem[],
) => Promise<Partial<InventoryDraft> | undefined>;

/** Another store room. A supplier delivers either to store rooms or to virtual pharmacies, so he may have to go. */
const roomChange = (draft: InventoryDraft, pharmacy: PharmacyListItem | undefined): Partial<InventoryDraft> => ({
  pharmacy,
  ...((pharmacy?.type ?? 0) !== (draft.pharmacy?.type ?? 0) && { supplier: undefined }),
});

/** The choices at the head of an order. Each returns the changes, or undefined if nothing was chosen. */
export const headChoices = {
  async supplier(draft) {
    const supplier = await SupplierSelectList.show({
      supplier: draft.supplier,
      pharmacyType: draft.pharmacy?.type ?? 0,
    });
    // Downstream code can rely on `supplierId`, because the record's own id fills in where the
    // list gives none.
    return supplier && { supplier: Object.assign(supplier, { supplierId: supplier.supplierId ?? supplier.id }) };
  },

  async inspectUser(draft) {
    const list = await loadToOpen(inspectors);
    if (!list) return undefined;
    const inspectUser = await showBottomPanel<(typeof list)[number]>(
      <SelectionDialogWithSearch
        title="验收人"
        list={list}
        filed="name"
        selectItem={list.find(({ id }) => id === draft.inspectUser?.id)}
      />,
    );
    return inspectUser && { inspectUser };
  },

  /** A head office can create orders for its clinics, which choose the store room when they confirm. */
  async clinic(draft, rooms) {
    const clinics = await loadToOpen(receivingClinics);
    const toOrgan = clinics && (await chooseOne("入库门店", clinics, ({ id }) => id === draft.clinicId));
    if (!toOrgan) return undefined;
    const isOurs = toOrgan.id === userCenter.clinic?.clinicId;
    // Keeps the draft's room when the user stays with the own clinic, or else takes the first one.
    // An order for another clinic carries no room from here.
    const pharmacy = isOurs ? (rooms.find(({ no }) => no === draft.pharmacy?.no) ?? rooms[0]) : undefined;
    // Moving from a room of type 1 to no room counts as a change from 1 to 0, which removes the
    // supplier too.
    return { clinicId: toOrgan.id, toOrgan, ...roomChange(draft, pharmacy) };
  },

  async pharmacy(draft, rooms) {
    const pharmacy = await chooseOne("入库库房", rooms, ({ no }) => no === draft.pharmacy?.no);
    return pharmacy && roomChange(draft, pharmacy);
  },

  async purchasingMode(draft) {
    const mode = await chooseOne("采购方式", PurchaseType, ({ type }) => type === draft.extendData?.purchaseType);
    if (!mode) return undefined;
    // A new object is filled, so the draft's own extension keeps its old mode until the changes
    // are merged.
    const extendData = Object.assign(new ExtendData(), draft.extendData, { purchaseType: mode.type });
    // Must follow the assignment above, since the check has to see the new mode and not the old
    // one.
    if (!extendData.isYiBaoCollect) delete extendData.platformType;
    return { extendData };
  },

  async purchasingPlatform(draft) {
    const platform = await chooseOne("采购平台", PlatFormType, ({ type }) => type === draft.extendData?.platformType);
    return (
      platform && { extendData: Object.assign(new ExtendData(), draft.extendData, { platformType: platform.type }) }
    );
  },
} satisfies Record<string, Choice>;

export type HeadChoice = keyof typeof headChoices;
