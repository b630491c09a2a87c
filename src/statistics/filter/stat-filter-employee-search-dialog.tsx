/*
 * Offers employees in a bottom panel, where the user can search by name or pinyin and tap one.
 * `show` hands its props straight to the view, and the tapped employee leaves through
 * `KIVNavigator.pop` instead of a callback in the props.
 */
import { View } from "@host";
import { Component, type ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { SearchableList } from "@/base-ui/widgets/selection/searchable-list";
import { Colors } from "@/theme/colors";
import type { EmployeesSelectionItem } from "../data/revenue-records";
import { EmployeeTypeEnum } from "../data/stat-codes";

interface Props {
  /** the current choice, which is listed first */
  selectEmployeeId: string;
  /**
   * Affects just the title: `SELLER` gives "选择开单人", other values "选择代录人". The list isn't filtered
   * by it, so the caller has to pass the employees of the matching kind.
   */
  selectEmployeeType: EmployeeTypeEnum;
  employeesSelectionData: EmployeesSelectionItem[];
}

/** Lets the user choose the employee for a report on performance. */
export class StatisticsPersonnelFilterView extends Component<Props> {
  static show(props: Props): Promise<EmployeesSelectionItem | undefined> {
    return showBottomPanel(<StatisticsPersonnelFilterView {...props} />);
  }

  override render(): ReactNode {
    const { selectEmployeeId, selectEmployeeType, employeesSelectionData: employees } = this.props;
    // Serves both to order the entries and to mark the row. With employees a, b, c and the id of
    // b, the list is b, a, c. An id that matches nobody leaves the order as it was.
    const isChosen = ({ id }: EmployeesSelectionItem) => id === selectEmployeeId;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar(selectEmployeeType === EmployeeTypeEnum.SELLER ? "选择开单人" : "选择代录人")}
        <SearchableList
          entries={[...employees.filter(isChosen), ...employees.filter((employee) => !isChosen(employee))]}
          placeholder="搜索姓名或拼音"
          emptyTips="未找到匹配人员"
          searchTexts={({ name, namePyFirst, namePy }) => [name, namePyFirst, namePy]}
          getKey={({ id = "" }) => id}
          text={({ name = "" }) => name}
          isChosen={isChosen}
          onChoose={(employee) => KIVNavigator.pop(employee)}
        />
        <SafeAreaBottomView />
      </View>
    );
  }
}
