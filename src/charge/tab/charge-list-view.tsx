/*
 * Shows charge sheets as a paged list and opens the one that is tapped. `ChargeListView` creates
 * the bloc from its props and draws the bloc's rows with `renderChargeSheet`; a tap leads to
 * `openChargeSheet`, which turns the sheet into a URL and the URL into a page. Drafts of this
 * device take the same path as sheets from the service.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { PagedListBlocView } from "@/base-ui/list/paged-list-bloc-view";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { ChargeStatusTextView } from "@/views/charge/charge-status-text-view";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { ChargeListViewTabId, ChargeStatus } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { ChargeKivUrlUtils, chargeSheetUrl } from "./charge-kiv-url-utils";
import { type ChargeListOptions, ChargeListViewBloc } from "./charge-list-view-bloc";
import { amountOf, summaryOf } from "./charge-rows";

/** A link may have opened the list above a sheet. */
export async function openChargeSheet(sheet: ChargeInvoiceDetailData): Promise<void> {
  const url = chargeSheetUrl(sheet);
  // The same URL serves for the check and for the page, so a sheet that is already shown isn't
  // opened a second time. The navigation isn't awaited: the promise of this function ends once the
  // page has been requested, not when it is closed.
  if (!(await urlDispatcher.isShown(url))) void KIVNavigator.navigateToPage(ChargeKivUrlUtils.actionToPage(url));
}

/** A bill as a row. Its status is left out if the whole tab has the same one. */
export function renderChargeSheet(sheet: ChargeInvoiceDetailData, tab?: ChargeListViewTabId): ReactNode {
  const { patient, created, status, isClosed, isFromOweList } = sheet;
  // An amount of 0 is still shown as a price; only undefined leaves it out.
  const amount = amountOf(sheet);
  // A search has no tab, so each of its rows shows a status. In the tab for debts no row does, and
  // in the other tabs an uncharged sheet has none while a partly charged one is marked.
  const isMarked = tab === undefined || (tab !== ChargeListViewTabId.tabOwe && status !== ChargeStatus.unCharged);
  return (
    <PatientListItemView
      patient={patient?.name ? patient : undefined}
      anonymousName="零售"
      description={summaryOf(sheet)}
      time={created}
      statusView={
        <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp6 }}>
          {isMarked && <ChargeStatusTextView chargeStatus={status} isClosed={isClosed} isOweList={isFromOweList} />}
          {amount !== undefined && <KivText style={TextStyles.t14NT1}>{KIVUtils.formatPrice(amount)}</KivText>}
        </View>
      }
      onClick={() => void openChargeSheet(sheet)}
    />
  );
}

export class ChargeListView extends PagedListBlocView<ChargeListViewBloc, ChargeListOptions> {
  constructor(props: ChargeListOptions) {
    super(props);
    // The bloc takes the options once, when the view is created. A new period therefore goes
    // through `changeFilter` and not through the props.
    this.bloc = new ChargeListViewBloc(props);
  }

  changeFilter(filter: Filters): void {
    void this.bloc.requestChangeFilter(filter);
  }

  override renderContent(): ReactNode {
    // `list` knows the state of the paging, while `rows` also has the drafts in front. A draft may
    // have no `id` yet, so its key falls back to `localDraftId`; a row needs one of the two.
    const { list, rows } = this.bloc.currentState;
    return (
      <PagedListView
        list={list}
        rows={rows}
        renderRow={(sheet) => renderChargeSheet(sheet, this.props.tab)}
        keyOf={({ id, localDraftId }) => id ?? localDraftId!}
        emptyText={this.emptyText("暂无收费单", "没有找到收费单")}
      />
    );
  }
}
