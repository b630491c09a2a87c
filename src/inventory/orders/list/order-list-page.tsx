import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { SearchBarWithFilter } from "@/base-ui/widgets/search/search-bar-with-filter";
import { Colors } from "@/theme/colors";
import { InventoryModuleQLAddView, InventoryModuleQLSummaryDisplay, TitleWithPlace } from "./list-bars";
import { isDraftRow, type OrderListBloc, type OrderPage, type RowOf } from "./order-list-bloc";
import { type OrderRowTexts, OrderRowView } from "./order-row-view";

/** The page of an `OrderListBloc`, with search, filters, drafts, orders and totals. */
export abstract class OrderListPage<
  Page extends OrderPage,
  B extends OrderListBloc<Page> = OrderListBloc<Page>,
  P = object,
> extends BaseBlocPage<B, P> {
  protected abstract filter: Filters;
  protected abstract readonly emptyText: string;
  protected readonly placeholder: string = "药品名称/条形码";

  abstract override getAppBarTitle(): string;
  protected abstract describe(row: RowOf<Page>): OrderRowTexts;
  protected abstract open(row: RowOf<Page>): void;
  protected abstract summary(detail: Page): string;

  /** Creates a new order. If it is undefined, there is no add button. */
  protected handleCreateInvoice?(): void;
  protected mayCreate(): boolean {
    return true;
  }
  /** If set, a tap on the title lets the user choose another mode. */
  protected changeMode(): (() => void) | undefined {
    return undefined;
  }

  /** Shown for correction orders, which can't be opened on the phone. */
  protected referToDesktop(): void {
    void showConfirmDialog("修正类单据请在 PC 端查看", "");
  }

  override getBackgroundColor(): string {
    return Colors.white;
  }

  override getAPPBarCustomTitle(): ReactNode {
    const place = this.bloc.currentState.rooms.name;
    const onClick = this.changeMode();
    if (!place && !onClick) return undefined;
    return <TitleWithPlace title={this.getAppBarTitle()} place={place} onClick={onClick} />;
  }

  override getRightAppBarIcons(): ReactNode[] {
    if (!this.handleCreateInvoice || !this.mayCreate()) return [];
    return [<InventoryModuleQLAddView key="add" onClick={() => this.handleCreateInvoice?.()} />];
  }

  /** between the search bar and the rows */
  protected renderAboveList(): ReactNode {
    return null;
  }

  override renderContent(): ReactNode {
    const { list, rows, goods, detail, draftError } = this.bloc.currentState;
    return (
      <>
        <SearchBarWithFilter
          editable={false}
          placeholder={this.placeholder}
          value={goods?.displayName ?? ""}
          onChange={() => void this.bloc.requestSearchGoods()}
          filters={this.filter}
          showClear
          onFilterChange={(filters) => void this.bloc.requestChangeFilter(filters)}
        />
        {this.renderAboveList()}
        <PagedListView
          list={list}
          rows={rows}
          error={draftError}
          renderRow={(row) => (
            <OrderRowView
              {...this.describe(row)}
              onClick={() => this.open(row)}
              onDelete={isDraftRow(row) ? () => void this.bloc.requestDeleteDraft(row) : undefined}
            />
          )}
          // a draft on the service can have a copy on this device with the same id
          keyOf={({ id, __draftId, isOnlineDraft }) => `${isOnlineDraft ? "online" : ""}${__draftId ?? id}`}
          emptyText={this.emptyText}
        />
        <InventoryModuleQLSummaryDisplay text={detail && this.summary(detail)} />
      </>
    );
  }
}
