import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { IndeterminateCheckboxStatus, KivIndeterminateCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TickSelectedBox } from "@/base-ui/settings/radio-box";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { DepartmentUserInfo } from "@/inventory/data/department-user-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface DepartmentReceiver {
  receiveDepartmentId: string | undefined;
  toUserId: string;
  /** as shown to the user: "护理部-王芳" */
  _departmentUserStr: string;
}

export interface InventoryReceiveDepartmentUserPanelProps {
  departments: DepartmentUserInfo[];
  chosen?: DepartmentReceiver[] | undefined;
  onChange: (receivers: DepartmentReceiver[]) => void;
}

/** A panel to choose the people who receive goods, by department. */
export class InventoryReceiveDepartmentUserPanel extends BaseComponent<InventoryReceiveDepartmentUserPanelProps> {
  /** the chosen people of each chosen department, in the order of choosing */
  private readonly selectedListMap = new Map<DepartmentUserInfo, Set<DepartmentUserInfo>>();
  /** the department whose people are shown */
  private listed: DepartmentUserInfo | undefined;

  /** Answers with the chosen people, or with undefined. `chosen` is an earlier answer. */
  static show(
    departments: DepartmentUserInfo[],
    chosen?: DepartmentReceiver[],
  ): Promise<DepartmentReceiver[] | undefined> {
    return showBottomPanel(
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("领用人")}
        <InventoryReceiveDepartmentUserPanel
          departments={departments}
          chosen={chosen}
          onChange={(receivers) => KIVNavigator.pop(receivers)}
        />
      </View>,
    );
  }

  constructor(props: InventoryReceiveDepartmentUserPanelProps) {
    super(props);
    for (const { receiveDepartmentId, toUserId } of props.chosen ?? []) {
      const department = props.departments.find(({ departmentId }) => departmentId === receiveDepartmentId);
      const receiver = department?.children?.find(({ employeeId }) => employeeId === toUserId);
      if (receiver) this.receiversOf(department!).add(receiver);
    }
    this.listed = this.selectedListMap.keys().next().value ?? props.departments[0];
  }

  private receiversOf(department: DepartmentUserInfo): Set<DepartmentUserInfo> {
    const receivers = this.selectedListMap.get(department) ?? new Set();
    this.selectedListMap.set(department, receivers);
    return receivers;
  }

  /**
   * A tap on a department that isn't chosen chooses all its people. A tap on a chosen one shows its people, or clears
   * them if they are shown already.
   */
  onCheckedGoodsType(department: DepartmentUserInfo): void {
    if (!this.selectedListMap.has(department)) this.selectedListMap.set(department, new Set(department.children));
    else if (this.listed === department) this.selectedListMap.delete(department);
    this.listed = department;
    this.requestRender();
  }

  private checkReceiver(department: DepartmentUserInfo, receiver: DepartmentUserInfo): void {
    const receivers = this.receiversOf(department);
    if (!receivers.delete(receiver)) receivers.add(receiver);
    if (receivers.size === 0) this.selectedListMap.delete(department);
    this.requestRender();
  }

  private _switchCheckStatus(department: DepartmentUserInfo): IndeterminateCheckboxStatus {
    const receivers = this.selectedListMap.get(department);
    if (!receivers) return IndeterminateCheckboxStatus.none;
    return receivers.size === (department.children?.length ?? 0)
      ? IndeterminateCheckboxStatus.all
      : IndeterminateCheckboxStatus.some;
  }

  private readonly onSubmitType = (): void => {
    const receivers = [...this.selectedListMap].flatMap(([department, chosen]) =>
      (department.children ?? [])
        .filter((receiver) => receiver.employeeId && chosen.has(receiver))
        .map(({ employeeId, employeeName }) => ({
          receiveDepartmentId: department.departmentId,
          toUserId: employeeId!,
          _departmentUserStr: `${department.departmentName ?? ""}-${employeeName ?? ""}`,
        })),
    );
    this.props.onChange(receivers);
  };

  override render(): ReactNode {
    const { listed } = this;
    return (
      <>
        <View style={{ flex: 1, flexDirection: "row" }}>
          <KivScrollView style={{ flex: 1, backgroundColor: Colors.whiteSmoke }}>
            {this.props.departments.map((department) => {
              const status = this._switchCheckStatus(department);
              return (
                <Row
                  key={department.departmentId}
                  text={department.departmentName}
                  isListed={department === listed}
                  onClick={() => this.onCheckedGoodsType(department)}
                >
                  <KivIndeterminateCheckbox size={Sizes.dp18} enable check={status !== 0} checkStatus={status} />
                </Row>
              );
            })}
          </KivScrollView>
          <KivScrollView style={{ flex: 1 }}>
            {listed?.children?.map((receiver) => (
              <Row
                key={receiver.employeeId}
                text={receiver.employeeName}
                onClick={() => this.checkReceiver(listed, receiver)}
              >
                <TickSelectedBox size={Sizes.dp18} check={this.selectedListMap.get(listed)?.has(receiver)} />
              </Row>
            ))}
          </KivScrollView>
        </View>
        {BottomSheetHelper.createBottomBar({ onClick: this.onSubmitType })}
        <SafeAreaBottomView />
      </>
    );
  }
}

interface RowProps {
  text: string | undefined;
  isListed?: boolean;
  onClick: () => void;
  /** the check mark; taps on the row change it */
  children: ReactNode;
}

const Row = ({ text, isListed, onClick, children }: RowProps) => (
  <KivView
    continuousClick
    style={{
      ...KIVStyles.rowAlignCenter,
      gap: Sizes.dp12,
      minHeight: Sizes.dp48,
      paddingHorizontal: Sizes.dp16,
      backgroundColor: isListed ? Colors.white : undefined,
    }}
    onClick={onClick}
  >
    <View style={{ pointerEvents: "none" }}>{children}</View>
    <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{text}</KivText>
  </KivView>
);
