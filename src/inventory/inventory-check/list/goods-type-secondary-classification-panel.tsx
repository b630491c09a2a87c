/*
 * Shows a panel with types of goods on the first level and the custom types of the open one on the
 * second. All taps change one `GoodsTypeClassificationItem`, from which each render reads the
 * checkboxes and the open type afresh. The panel closes with the scope built from that choice, or
 * with an empty scope for all types.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { IndeterminateCheckboxStatus, KivIndeterminateCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import type { GoodsTypesItem } from "@/data/goods/goods-agent";
import { OptionPanel } from "@/inventory/inventory-goods/options/option-panel";
import { TwoLevelLists } from "@/inventory/inventory-goods/options/two-level-lists";
import { Sizes } from "@/theme/sizes";
import type { CheckScope } from "../data/check-codes";
import { GoodsTypeClassificationItem } from "./goods-type-choice";

/**
 * `some` isn't needed here: a type's status comes from the choice, and a custom type is either
 * chosen or not.
 */
const { none, all } = IndeterminateCheckboxStatus;

/** The checkbox doesn't take taps itself, because the whole row does. */
const checkbox = (status: IndeterminateCheckboxStatus) => (
  <View style={{ marginRight: Sizes.dp4, pointerEvents: "none" }}>
    <KivIndeterminateCheckbox size={Sizes.dp18} check={status !== none} checkStatus={status} />
  </View>
);

/** Lets the user choose types of goods and their custom types. */
export class GoodsTypeSecondaryClassificationPanel extends BaseComponent<{ allGoodsTypes: GoodsTypesItem[] }> {
  /**
   * Lives as long as the panel and is changed in place, outside the component's state, so a change
   * alone doesn't redraw anything.
   */
  private readonly choice = new GoodsTypeClassificationItem();

  /**
   * An empty object means that the user wants all types, so callers must tell it apart from
   * undefined, which carries no choice.
   */
  static show(allGoodsTypes: GoodsTypesItem[]): Promise<CheckScope | undefined> {
    return showBottomPanel(<GoodsTypeSecondaryClassificationPanel allGoodsTypes={allGoodsTypes} />, {
      topMaskHeight: pxToDp(200),
    });
  }

  override render(): ReactNode {
    const { choice } = this;
    // Wraps a change so that the panel is drawn again after it. A handler that changes `choice`
    // without this would leave the old checkboxes on the screen.
    const tap = (change: () => void) => () => {
      change();
      this.requestRender();
    };
    // The button to confirm has no handler while nothing is chosen, so a scope with two empty
    // lists can't be returned. To choose everything, the user takes the other button.
    return (
      <OptionPanel title="盘点范围">
        <TwoLevelLists
          first={this.props.allGoodsTypes.map((type) => ({
            name: type.name,
            mark: checkbox(choice.checkStatus(type)),
            isOpen: type === choice.editing,
            hasArrow: !!type.customTypes?.length,
            onClick: tap(() => choice.onCheckedGoodsType(type)),
          }))}
          second={(choice.editing?.customTypes ?? []).map(({ id, name }) => ({
            name,
            mark: checkbox(choice.hasCustomType(String(id)) ? all : none),
            onClick: tap(() => choice.onCheckedCustomGoodsType(String(id))),
          }))}
        />
        <ToolBar>
          <ToolBarButtonStyle2 text="全部类型" onClick={() => KIVNavigator.pop({})} />
          <ToolBarButtonStyle1
            text="确定"
            onClick={choice.isEmpty ? undefined : () => KIVNavigator.pop(choice.toScope())}
          />
        </ToolBar>
      </OptionPanel>
    );
  }
}
