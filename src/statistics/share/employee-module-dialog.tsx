/*
 * A bottom sheet with a checklist, used for modules and, through a subclass with another title and
 * loader, for roles. The rows are loaded after mounting, while the ticks live in selectList, which
 * starts with the caller's selection and changes at each tap. Saving pops the sheet with a copy of
 * that list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { checkRoleIsSelected, type PermissionItem, type RoleItem } from "./data/invitation";
import { ChoiceRow } from "./list-rows";

interface Props {
  selected?: readonly PermissionItem[] | undefined;
}

/** Lets the user choose the modules of a new employee. */
export class EmployeeModuleDialog extends BaseComponent<Props, { selectList: readonly PermissionItem[] }> {
  static show(options: Props): Promise<PermissionItem[] | undefined> {
    return showBottomSheet(<EmployeeModuleDialog {...options} />);
  }

  override state = { selectList: this.props.selected ?? [] };
  /**
   * Declared as string because a readonly field would otherwise get the literal text as its type,
   * and the subclass couldn't put another title in its place.
   */
  protected readonly titleText: string = "权限模块";
  /**
   * Not part of the state, so a new value must be followed by requestRender to become visible. It
   * stays empty until loading succeeds; the selection doesn't depend on it.
   */
  private employeeModulesList: readonly PermissionItem[] = [];

  protected async loadItems(): Promise<PermissionItem[] | undefined> {
    return (await ClinicAgent.getClinicModulesList())?.children;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.loadItems()
      .then((items = []) => {
        this.employeeModulesList = items;
        this.requestRender();
      })
      .catchIgnore();
  }

  private handleSelectedRow(item: PermissionItem): void {
    // Ids are compared as numbers, so tapping the row with id 2 also removes a selected "2". New
    // picks go to the end: tapping 3, 1 and 3 again leaves only 1. The updater form works on the
    // latest list, so quick taps don't overwrite each other.
    this.setState(({ selectList }) => ({
      selectList: checkRoleIsSelected(item, selectList)
        ? selectList.filter((other) => !checkRoleIsSelected(other, [item]))
        : [...selectList, item],
    }));
  }

  private readonly handleSaveSelected = (): void => KIVNavigator.pop([...this.state.selectList]);

  private readonly _renderListRowView = (item: PermissionItem): ReactNode => (
    <ChoiceRow
      key={item.id}
      name={item.name}
      selected={checkRoleIsSelected(item, this.state.selectList)}
      onClick={() => this.handleSelectedRow(item)}
    />
  );

  override render(): ReactNode {
    return (
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar(this.titleText)}
        <KivScrollView>{this.employeeModulesList.map(this._renderListRowView)}</KivScrollView>
        {BottomSheetHelper.createBottomBar({ onClick: this.handleSaveSelected })}
        <SafeAreaBottomView />
      </View>
    );
  }
}

/** Lets the user choose the roles of a new employee. */
export class EmployeeRoleDialog extends EmployeeModuleDialog {
  /**
   * Needed because the inherited show creates the module dialog by name. The picked rows are
   * returned whole, so they still carry the moduleIds from which modulesOfRoles derives the
   * modules.
   */
  static override show(options: Props): Promise<RoleItem[] | undefined> {
    return showBottomSheet(<EmployeeRoleDialog {...options} />);
  }

  protected override readonly titleText = "角色";

  protected override async loadItems(): Promise<RoleItem[] | undefined> {
    return (await ClinicAgent.getClinicRolesList())?.rows;
  }
}
