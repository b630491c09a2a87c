/*
 * Draws the sheets that a `PharmacyListViewBloc` loads and opens the one that is tapped. The view
 * creates its bloc from its props; later changes of tab, filter or pharmacy come in as method
 * calls, which are passed on as bloc events. The row and the way to open a sheet stand outside the
 * class, so other code can use them too.
 */
import type { ReactNode } from "react";
import { first, takeWhile } from "rxjs";
import { PagedListBlocView } from "@/base-ui/list/paged-list-bloc-view";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { TimeUtils } from "@/common-base-module/time-utils";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import type { DispensingSheet } from "../data/dispensing-sheet";
import { DispensingStatusView } from "../view/dispensing-status-view";
import { type PharmacyListOptions, PharmacyListViewBloc } from "./pharmacy-list-view-bloc";

/**
 * The dynamic import keeps the page's code out of this module until someone calls the function.
 */
export const loadSheetPage = () => import("../sheet/drug-invoice-page");

/**
 * The sheet's `id` is handed to the page as `chargeId`, and as an empty text if it is missing.
 */
export const openDispensingSheet = ({ id: chargeId = "" }: DispensingSheet): void =>
  void KIVNavigator.navigateToPage(latePage(loadSheetPage, "DrugInvoicePage", { chargeId }));

/** A dispensing sheet as a row. */
export const renderDispensingSheet = (sheet: DispensingSheet): ReactNode => (
  <PatientListItemView
    patient={sheet.patient?.name ? sheet.patient : undefined}
    anonymousName="零售"
    description={sheet.abstractInfo}
    time={TimeUtils.formatTimeForDateParse(sheet.created)}
    statusView={<DispensingStatusView status={sheet.status} statusName={sheet.statusName} />}
    onClick={() => openDispensingSheet(sheet)}
  />
);

export class PharmacyListView extends PagedListBlocView<PharmacyListViewBloc, PharmacyListOptions> {
  /**
   * This runs once for each mounted view, so a new `pharmacyInfo` prop doesn't reach the bloc from
   * here. Use `changePharmacy` for that.
   */
  constructor(props: PharmacyListOptions) {
    super(props);
    this.bloc = new PharmacyListViewBloc(props);
  }

  /** If a search finds only one sheet, it is opened at once. */
  override componentDidMount(): void {
    super.componentDidMount();
    const { keywords } = this.props;
    if (!keywords) return;
    // Only the first state with rows counts: one row is opened, two or more open nothing, and
    // later loads don't matter. Typing another text ends the wait through `takeWhile`. `first`
    // then gives its default, undefined, where it would otherwise fail for want of a match.
    this.bloc.state
      .pipe(
        takeWhile(({ keyword }) => keyword === keywords),
        first(({ list }) => list.rows.length > 0, undefined),
      )
      .subscribe((state) => state?.list.rows.length === 1 && openDispensingSheet(state.list.rows[0]!))
      .addToDisposableBag(this);
  }

  changeTabIndex(): void {
    void this.bloc.requestChangeTab();
  }
  changeFilter(filter: Filters): void {
    void this.bloc.requestChangeFilter(filter);
  }
  changePharmacy(filter: Filters): void {
    void this.bloc.requestChangePharmacy(filter);
  }

  override renderContent(): ReactNode {
    return (
      <PagedListView
        list={this.bloc.currentState.list}
        renderRow={renderDispensingSheet}
        keyOf={({ id }) => id!}
        emptyText={this.emptyText("暂无发药单", "没有找到发药单")}
        showsEnd
      />
    );
  }
}
