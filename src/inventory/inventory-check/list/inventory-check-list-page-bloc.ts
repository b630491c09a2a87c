/*
 * Loads the stock checks that match the chosen filters, sets the drafts of the queried store room
 * beside them, and starts new checks. The base class runs the list and calls the hooks given here
 * for orders, drafts and the goods search. New checks begin with a request method that dispatches
 * an event; its handler asks what is needed and opens the sheet. The task status publisher is
 * handed over as the sign that orders have changed, and the handler for failed sub-tasks fires it
 * too.
 */
import { merge } from "rxjs";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { CommonFilterId, Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GetGoodsStocksCheckOrdersRsp, GoodsCheckOrdersItem } from "@/inventory/data/check-orders";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryCheckDetailStatus } from "@/inventory/data/inventory-codes";
import { choiceOf, oneOf, periodGroup } from "@/inventory/orders/list/order-filters";
import { OrderListBloc, type OrderQuery } from "@/inventory/orders/list/order-list-bloc";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import type { InventoryCheckDetail } from "../data/check-detail";
import { InventoryCheckDraftManage, onlineCheckDraftRows, onlineCheckDrafts } from "../data/check-drafts";
import { InventoryFullCheckTaskInvoicePage } from "../full-check/inventory-full-check-task-invoice-page";
import { InventoryCheckCreatePage } from "../sheet/inventory-check-create-page";
import { statusNames } from "../utils/check-status";
import { GoodsTypeSecondaryClassificationPanel } from "./goods-type-secondary-classification-panel";

/**
 * Each option pairs a status name with its code, and loadOrders sends the chosen value as the
 * status of the query. A code added here needs an entry in statusNames, because the lookup is
 * asserted to succeed.
 */
export function stockCheckFilters(): Filters {
  const { waitVerify, finish, refused, revoke } = InventoryCheckDetailStatus;
  const states = [waitVerify, finish, refused, revoke].map((code) => [statusNames[code]!, code] as const);
  return Filters.createFilters([periodGroup(), oneOf("status", "状态", CommonFilterId.allStatus, states)]);
}

/** Who counts in a check of the whole stock. */
enum InventoryCheckType {
  /** one employee, on one sheet */
  some = 0,
  /** several employees, each a part */
  all = 1,
}

class _EventTemporaryCheck extends BlocEvent {}
class _EventWholeCheck extends BlocEvent {}

/** The stock checks of a store room. New checks are created here too. */
export class InventoryCheckListPageBloc extends OrderListBloc<GetGoodsStocksCheckOrdersRsp> {
  private readonly draftManager = InventoryCheckDraftManage.inventoryCheckDraftManageInstance;

  protected override readonly orderChanges = InventoryAgent.taskStatusPublisher;

  /**
   * Drafts come from two places with separate change signals: the draft manager and the online
   * drafts. Both loads are cut down to the queried store room.
   */
  protected override readonly drafts = {
    places: [
      {
        changes: this.draftManager.draftObserver,
        load: async () => (await this.localDrafts()).map((draft) => draft.toListRow()),
      },
      {
        changes: merge(onlineCheckDrafts.changes, onlineCheckDraftRows.changes),
        load: async () => (await onlineCheckDraftRows.list()).filter(({ pharmacy }) => this.isHere(pharmacy?.no)),
      },
    ],
    // The draft id decides where a row is removed. A row without one is taken for an online draft,
    // so it must have an id.
    remove: ({ id, __draftId }: GoodsCheckOrdersItem) =>
      __draftId ? this.draftManager.removeDraft(__draftId) : onlineCheckDraftRows.remove(id!),
  };

  constructor(filters: Filters) {
    super(filters);
    // The change is announced before the pages above the list are closed, so the list hears of it
    // while the employee is still on the way back.
    InventoryAgent.subTaskErrorPublisher
      .subscribe(() => {
        InventoryAgent.taskStatusPublisher.next();
        void KIVNavigator.popUntil(URLProtocols.INVENTORY_CHECK_LIST);
      })
      .addToDisposableBag(this);
  }

  requestTemporaryCheck(): Promise<void> {
    return this.dispatch(new _EventTemporaryCheck());
  }
  requestWholeCheck(): Promise<void> {
    return this.dispatch(new _EventWholeCheck());
  }

  protected override goodsSearch() {
    return { searchParams: { pharmacyNo: this.innerState.rooms.queriedNo(), onlyStock: "1" } };
  }

  /**
   * The status is spread in last, so the filter's choice wins over a status that the query might
   * bring along.
   */
  protected override loadOrders(query: OrderQuery, filters: Filters): Promise<GetGoodsStocksCheckOrdersRsp> {
    return InventoryAgent.getGoodsStocksCheckOrders({ ...query, status: choiceOf(filters, "status") });
  }

  @actionEvent(_EventTemporaryCheck)
  protected async _mapEventTemporaryCheck(): Promise<void> {
    // A failed read counts as having no drafts, so it can't block a new check. Drafts with a scope
    // belong to a whole check and are passed over; of the others, the first one found is offered.
    const draft = (await this.localDrafts().catchIgnore())?.find(({ stockCheckScope }) => !stockCheckScope);
    const resumes =
      draft &&
      (await showQueryDialog("提示", "当前存在未处理草稿，是否恢复？", "恢复", "新建")) === DialogIndex.positive;
    // Only the positive button resumes the draft. With any other answer an empty check is opened,
    // and the draft isn't removed here.
    await InventoryCheckCreatePage.show(resumes ? { draftId: draft.__draftId } : {});
  }

  @actionEvent(_EventWholeCheck)
  protected async _mapEventWholeCheck(): Promise<void> {
    // The sheet answers with option indexes, so the options must stay in the order of
    // InventoryCheckType: index 0 is one employee, index 1 is several. Without an answer, kind is
    // undefined and both branches below are skipped.
    const [kind] =
      (await showOptionsBottomSheet({
        title: "全量盘点",
        options: ["单人盘点", "多人盘点"],
        optionDescs: ["选择商品类型，在一张盘点单上完成", "拆分为多个子任务，由多位同事同时盘点"],
      })) ?? [];
    if (kind === InventoryCheckType.all) await InventoryFullCheckTaskInvoicePage.show({});
    if (kind !== InventoryCheckType.some) return;
    // The classification has to be there before the panel can open. If it isn't loaded, or no
    // scope is chosen in the panel, no check is created.
    const types = await loadToOpen(() => GoodsAgent.getGoodsClassification());
    const searchParams = types && (await GoodsTypeSecondaryClassificationPanel.show(types));
    if (searchParams) await InventoryCheckCreatePage.show({ searchParams });
  }

  /**
   * Used for the list and for the offer to resume, so a draft from another store room is neither
   * shown nor offered.
   */
  private async localDrafts(): Promise<InventoryCheckDetail[]> {
    return (await this.draftManager.getAllDrafts()).filter(({ pharmacy }) => this.isHere(pharmacy?.no));
  }
}
