/*
 * Draws the panel for picking employees and passes the user's input to the bloc, which owns the
 * rows, the ticks and the keyword. The list comes from the matching employees, but the count on
 * the confirm button from all of them. Confirming is left to the bloc, which closes the page with
 * the selected rows as its answer.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import type { EmployeeRow } from "@/user-center/staff-records";
import { ChoiceRow } from "./list-rows";
import { type EmployeeChoice, SearchEmployeeDialogBloc } from "./search-employee-dialog-bloc";

interface Props {
  /** selected at first */
  list: readonly Pick<EmployeeRow, "id">[];
}

/** Lets the user select employees of the clinic. Returns all selected ones, even if they don't match the search. */
export class SearchEmployeeDialog extends BaseBlocNetworkPage<SearchEmployeeDialogBloc, Props> {
  static show(options: Props): Promise<EmployeeRow[] | undefined> {
    return showBottomPanel<EmployeeRow[]>(<SearchEmployeeDialog {...options} />, { topMaskHeight: pxToDp(260) });
  }

  /**
   * The list is read once, when the dialog is created; from then on the bloc keeps the selection,
   * and a changed prop wouldn't reach it.
   */
  override bloc = new SearchEmployeeDialogBloc(this.props.list);

  override componentDidMount(): void {
    super.componentDidMount();
    // The bloc's constructor has already asked for the first load by now, so only its loading
    // status is connected here and no load is started.
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override getShowStatusBar(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override getAppBar(): ReactNode {
    return BottomSheetHelper.createTitleBar("选择成员");
  }
  override reloadData(): void {
    // The ticks and the keyword survive a reload, because the bloc applies both to the rows that
    // arrive.
    this.bloc.requestReload();
  }

  /**
   * An arrow function, so that this still refers to the dialog when the list calls it. The bloc
   * finds the tapped employee by id, so a row object from an earlier state does no harm.
   */
  private readonly _renderRow = (row: EmployeeChoice): ReactNode => (
    <ChoiceRow
      name={row.name}
      mobile={row.mobile}
      selected={row.selected}
      onClick={() => this.bloc.requestSelectItem(row)}
    />
  );

  override renderContent(): ReactNode {
    // The same matchEmployees serves as data source and for the row keys, so an index means the
    // same row in both. A row without an id gets its index as key.
    const { keyword, allEmployees, matchEmployees } = this.bloc.currentState;
    // Ticks hidden by the search count too: with three selected and one of them matching, the
    // button shows 3, which is what confirming returns.
    const count = allEmployees.filter(({ selected }) => selected).length;
    return (
      <View style={KIVStyles.flex1}>
        <AppSearchBar
          showBackIcon={false}
          placeholder="搜索姓名或手机号"
          defaultValue={keyword}
          onChangeText={(text) => this.bloc.requestSearch(text)}
        />
        {matchEmployees.length > 0 ? (
          <KivListView
            dataSource={matchEmployees}
            renderRow={this._renderRow}
            getRowKey={(index) => matchEmployees[index]?.id ?? index}
          />
        ) : (
          <KivEmptyItemView type="search" tips="没有找到该成员" style={{ paddingTop: Sizes.dp32 }} />
        )}
        <ToolBar>
          <ToolBarButtonStyle2 text="邀请新成员" onClick={() => this.bloc.requestAddNewEmployee()} />
          <ToolBarButtonStyle1
            text={count > 0 ? `确定（${count}）` : "确定"}
            onClick={() => this.bloc.requestConfirm()}
          />
        </ToolBar>
      </View>
    );
  }
}
