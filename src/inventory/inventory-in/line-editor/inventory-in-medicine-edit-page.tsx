/*
 * Lets the user edit one line of an order on a page of its own and passes the outcome to the
 * caller through the navigator. The page creates the BLoC, fills it with the line and leaves the
 * input to the form. Saving checks the state, turns it into a new line and closes the page with
 * it, while deleting closes the page with nothing but an action. The order itself isn't touched
 * here, so the caller has to apply either outcome.
 */
import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { InventoryMedicineItem } from "../data/stock-in-drafts";
import { InventoryInMedicineAddEditView } from "./inventory-in-medicine-add-edit-view";
import { InventoryInMedicineAddEditViewBloc, type LineEditorOptions } from "./inventory-in-medicine-add-edit-view-bloc";

/**
 * The caller has to tell three outcomes apart: the two actions, and undefined instead of a result
 * when the user went back.
 */
export class InventoryMedicineEditResult {
  static readonly actionDelete = 0;
  static readonly actionChanged = 1;

  constructor(
    readonly action: number,
    /** with `actionChanged` */
    readonly newItem?: InventoryMedicineItem,
  ) {}
}

interface Props extends LineEditorOptions {
  item: InventoryMedicineItem;
}

/** The page for editing a line of a stock-in order. */
export class InventoryInMedicineEditPage extends BaseBlocPage<InventoryInMedicineAddEditViewBloc, Props> {
  /**
   * Initialized directly after `super(props)`, so `this.props` is already set and the constructor
   * body can use the BLoC.
   */
  override bloc = new InventoryInMedicineAddEditViewBloc(this.props);

  constructor(props: Props) {
    super(props);
    // The line is handed over only here, so the state keeps the user's input when the page is
    // drawn again.
    void this.bloc.requestUpdateFromItem(props.item);
  }

  /** Returns undefined if the user goes back. */
  static editItem(
    item: InventoryMedicineItem,
    options: LineEditorOptions = {},
  ): Promise<InventoryMedicineEditResult | undefined> {
    return KIVNavigator.navigateToPage(<InventoryInMedicineEditPage {...options} item={item} />);
  }

  override getAppBarTitle(): string {
    return this.props.isEditOnline ? "修改药品" : "入库药品";
  }

  /**
   * A line that can be edited gets a button for deleting, which skips the check, so that an
   * incomplete line can be removed too. For a line of an order on the service the button only
   * explains where to change it.
   */
  override getRightAppBarIcons(): ReactNode[] {
    const { isEdit } = this.bloc.currentState;
    const remove = () => KIVNavigator.pop(new InventoryMedicineEditResult(InventoryMedicineEditResult.actionDelete));
    const explain = () => void showConfirmDialog("请在 PC端完成入库单修改，app 功能正在建设中", "");
    return [
      <KivView
        key="action"
        style={{ justifyContent: "center", height: Sizes.dp44, paddingHorizontal: Sizes.dp16 }}
        onClick={isEdit ? remove : explain}
      >
        <KivText style={isEdit ? TextStyles.t16NR2 : TextStyles.t16NM}>{isEdit ? "删除" : "修改"}</KivText>
      </KivView>,
    ];
  }

  private save(): void {
    // The failed check has already shown the reason and marked the rows. The page stays open with
    // the input.
    if (!this.bloc.validateForm()) return;
    // This is a new object built on the opened line, so members that the form doesn't show are
    // kept and the caller's line stays as it was.
    const line = this.bloc.currentState.toInventoryMedicineItem();
    KIVNavigator.pop(new InventoryMedicineEditResult(InventoryMedicineEditResult.actionChanged, line));
  }

  override renderContent(): ReactNode {
    return (
      <>
        <InventoryInMedicineAddEditView bloc={this.bloc} />
        {this.bloc.currentState.isEdit && (
          <ToolBar>
            <ToolBarButtonStyle1 text="保存" onClick={() => this.save()} />
          </ToolBar>
        )}
      </>
    );
  }
}
