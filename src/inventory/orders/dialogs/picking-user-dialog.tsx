/*
 * Loads departments with their employees and shows them in a bottom sheet, where tapping an
 * employee closes it with that entry as the result. Tapping a department only changes the state
 * and thereby the employees listed. The loaded list is a plain field, and the content status tells
 * the base view whether to show loading, an error or the content.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { NetworkView } from "@/base-ui/pages/network-view";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { KIVStyles } from "@/theme/kiv-styles";
import type { DepartmentUserInfo } from "../../data/department-user-info";
import { renderLevelRow, TwoLevelLists } from "../../inventory-goods/options/two-level-lists";
import { DepartmentAgent } from "../data/department-agent";

interface Props {
  /** the current choice */
  current: DepartmentUserInfo;
}

/** Lets the user choose the employee who receives the goods, and the department. */
export class PickingUserSelectDialog extends NetworkView<Props, { departmentId: string | undefined }> {
  /**
   * Starts with the department of the current choice and afterwards follows the taps on
   * departments.
   */
  override state = { departmentId: this.props.current.departmentId };
  private sourceList: DepartmentUserInfo[] = [];

  /** Returns undefined if it is closed. */
  static show(current: DepartmentUserInfo = {}): Promise<DepartmentUserInfo | undefined> {
    return showBottomSheet(
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, height: pxToDp(480), overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("选择领用人")}
        <PickingUserSelectDialog current={current} />
        <SafeAreaBottomView />
      </View>,
    );
  }

  override componentDidMount(): void {
    super.componentDidMount();
    void this.reloadData();
  }

  override async reloadData(): Promise<void> {
    const { loading, show_data, error } = KIVNetworkPageContentStatus;
    this.setContentStatus(loading);
    try {
      // Assigned before the status changes to `show_data`, so that the content is rendered with
      // the new list. If loading fails, the previous list is kept.
      this.sourceList = await DepartmentAgent.getPickingUsers();
      this.setContentStatus(show_data);
    } catch (failure) {
      this.setContentStatus(error, failure);
    }
  }

  override renderContent(): ReactNode {
    const { sourceList } = this;
    const { current } = this.props;
    // Falls back to the first department if the remembered one is missing or nothing was chosen
    // yet. Only an empty list leaves `open` undefined.
    const open = sourceList.find(({ departmentId }) => departmentId === this.state.departmentId) ?? sourceList[0];
    if (!open) return <KIVEmptyView tips="没有可选的领用人" />;
    const employees = (open.children ?? []).map((employee) => ({
      name: employee.employeeName,
      isChosen: employee.employeeId === current.employeeId && employee.departmentId === current.departmentId,
      onClick: () => KIVNavigator.pop(employee),
    }));
    // With a single department there is nothing to switch between, so its employees fill the sheet
    // without the first level.
    if (sourceList.length === 1)
      return <KivListView dataSource={employees} renderRow={renderLevelRow} style={{ flex: 1 }} />;
    const departments = sourceList.map(({ departmentId, departmentName }) => ({
      name: departmentName,
      isOpen: departmentId === open.departmentId,
      hasArrow: true,
      onClick: () => this.setState({ departmentId }),
    }));
    return <TwoLevelLists first={departments} second={employees} />;
  }
}
