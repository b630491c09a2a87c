/*
 * Lists the employees who can see the reports, each with a trash icon, above a button for adding
 * more. The page keeps no list of its own: it renders the bloc's current state and sends every
 * change there as a request. A removal is confirmed in a dialog first, while adding goes straight
 * to the bloc, which opens the search dialog itself.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import type { EmployeeRow } from "@/user-center/staff-records";
import { NameRow } from "./list-rows";
import { StatisticsShareEmployeePageBloc } from "./statistics-share-employee-page-bloc";

/** The employees with whom the clinic's reports are shared. Changes are saved immediately. */
export class StatisticsShareEmployeePage extends BaseBlocNetworkPage<StatisticsShareEmployeePageBloc> {
  /**
   * Creating the bloc already starts the first load, because its constructor requests it.
   */
  override bloc = new StatisticsShareEmployeePageBloc();

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override getAppBarTitle(): string {
    return "共享成员";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  /**
   * The bloc starts again from an empty loading state, so the rows shown before are gone until the
   * service answers.
   */
  override reloadData(): void {
    this.bloc.requestReload();
  }

  private async remove(employee: EmployeeRow): Promise<void> {
    // Employees without a name are called "该成员" in the question.
    const answer = await showQueryDialog(`不再与${employee.name ?? "该成员"}共享报表？`, undefined, "移除");
    // Any other answer, such as a cancelled dialog, leaves the list as it is.
    if (answer === DialogIndex.positive) this.bloc.requestDeleteEmployee(employee);
  }

  /**
   * An arrow field, because `renderContent` passes it to `map` without its object and it needs
   * `this` for the removal.
   */
  private readonly _renderRow = (employee: EmployeeRow): ReactNode => (
    <NameRow key={employee.id} name={employee.name} mobile={employee.mobile}>
      <KivView airTestKey={`移除${employee.name ?? ""}`} onClick={() => void this.remove(employee)}>
        <IconFontView name="trash" size={Sizes.dp20} color={Colors.T3} />
        <TouchArea width={Sizes.dp20} height={Sizes.dp20} />
      </KivView>
    </NameRow>
  );

  override renderContent(): ReactNode {
    // An empty list is replaced by a hint, but the tool bar stays below it, so that the first
    // employee can be added.
    const { employeeList } = this.bloc.currentState;
    return (
      <View style={KIVStyles.flex1}>
        {employeeList.length > 0 ? (
          <KivScrollView style={KIVStyles.flex1}>{employeeList.map(this._renderRow)}</KivScrollView>
        ) : (
          <KivEmptyItemView tips="还没有与成员共享报表" />
        )}
        <ToolBar>
          <ToolBarButtonStyle1 text="添加成员" onClick={() => this.bloc.requestAddNewEmployee()} />
        </ToolBar>
      </View>
    );
  }
}
