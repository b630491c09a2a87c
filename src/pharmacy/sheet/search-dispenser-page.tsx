import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { Toast } from "@/base-ui/toast/toast";
import { SearchableList } from "@/base-ui/widgets/selection/searchable-list";
import type { Employee } from "@/data/employee";
import { Colors } from "@/theme/colors";

const most = 5;

interface Props {
  /** the employees to choose from */
  employeeList?: readonly Employee[];
  /** the employees chosen before */
  combineEmployeeInfo?: readonly Pick<Employee, "employeeId">[];
  /** the role for which they are chosen, such as 发药人 */
  role?: string | undefined;
}

/** Lets the user choose up to five employees for a role. If more were chosen before, they all stay. */
export class SearchDispenserPage extends BasePage<Props, { chosen: readonly Employee[] }> {
  /** the rows in their order: those chosen before come first */
  private readonly candidates: readonly Employee[];
  private readonly role = this.props.role ?? "发药人";

  /** Answers undefined when it is closed, and with an empty list if nobody was chosen. */
  static show(options: Props): Promise<readonly Employee[] | undefined> {
    return showBottomPanel<readonly Employee[]>(<SearchDispenserPage {...options} />);
  }

  constructor(props: Props) {
    super(props);
    const { employeeList = [], combineEmployeeInfo = [] } = props;
    const chosen = employeeList.filter(({ employeeId }) =>
      combineEmployeeInfo.some((earlier) => earlier.employeeId === employeeId),
    );
    this.candidates = [...chosen, ...employeeList.filter((employee) => !chosen.includes(employee))];
    this.state = { chosen };
  }

  override pageName(): string {
    return `选择${this.role}`;
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  override getAppBar(): ReactNode {
    return BottomSheetHelper.createTitleBar(`选择${this.role}`);
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  private readonly toggle = (employee: Employee): void => {
    const { chosen } = this.state;
    if (chosen.includes(employee)) this.setState({ chosen: chosen.filter((other) => other !== employee) });
    else if (chosen.length < most) this.setState({ chosen: [...chosen, employee] });
    else void Toast.show(`最多可选择${most}个${this.role}`, { warning: true });
  };

  override renderContent(): ReactNode {
    const { chosen } = this.state;
    return (
      <View style={{ flex: 1 }}>
        <SearchableList
          entries={this.candidates}
          placeholder="输入姓名或姓名字母搜索"
          searchTexts={({ employeeName, employeeNamePy, employeeNamePyFirst }) => [
            ...[employeeName, employeeNamePy, employeeNamePyFirst],
          ]}
          getKey={({ employeeId = "" }) => employeeId}
          text={({ employeeName = "" }) => employeeName}
          isChosen={(employee) => chosen.includes(employee)}
          onChoose={this.toggle}
        />
        {BottomSheetHelper.createBottomBar({ hideWhenKeyboardShow: false, onClick: () => KIVNavigator.pop(chosen) })}
      </View>
    );
  }
}
