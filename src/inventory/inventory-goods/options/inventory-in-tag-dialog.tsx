/*
 * Shows the available tags in groups and lets the user switch them on and off before confirming.
 * The chosen tags live in a map that starts with the goods' tags; a tap changes the map and asks
 * for a new render. Confirming pops the map's values together with the list that was passed in, so
 * a closed panel changes nothing for the caller.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { GoodsTag } from "@/data/goods/goods-records";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import type { GoodsTagTypesItemListItem, GoodsTagTypesItemListItemChildrenItem } from "../../data/goods-options";
import { OptionPanel } from "./option-panel";

export interface GoodsTagChoice {
  selectTagList: GoodsTag[];
  list: GoodsTagTypesItemListItem[];
}

/** Lets the user choose tags for a goods. */
export class InventoryInTagDialog extends BaseComponent<GoodsTagChoice> {
  /**
   * Keyed by tag id, so a tag can't be chosen twice. The map keeps the order of insertion: tags
   * the goods already has come first and new ones follow at the end.
   */
  private readonly chosen = new Map(this.props.selectTagList.map((tag) => [tag.tagId ?? "", tag]));
  /**
   * Set by the first accepted tap and not reset, so the confirm button stays usable even if a
   * second tap undoes the first.
   */
  private hasChange = false;

  static show({ selectTagList = [], list = [] }: Partial<GoodsTagChoice>): Promise<GoodsTagChoice | undefined> {
    return showBottomPanel(<InventoryInTagDialog selectTagList={selectTagList} list={list} />, {
      topMaskHeight: pxToDp(313),
    });
  }

  /** Whether the user can change a tag. A branch can't remove tags of its head office. */
  canEdit(id: string, isChainAdminClinicTag = false): boolean {
    // All conditions must hold to block a change: the tag is chosen, it comes from the head office
    // and the user works at a branch. A branch can thus add such a tag, but once it is chosen,
    // tapping it again is refused.
    return !(this.chosen.has(id) && isChainAdminClinicTag && userCenter.clinic?.isChainSubClinic);
  }

  onClick({ id = "", name, isChainAdminClinicTag }: GoodsTagTypesItemListItemChildrenItem, isAdd = false): void {
    // A refused tap returns before the map and `hasChange` are touched, so it doesn't enable the
    // confirm button.
    if (!this.canEdit(id, isChainAdminClinicTag)) {
      void Toast.show("门店不能移除总部设置的标签", { warning: true });
      return;
    }
    if (isAdd) this.chosen.set(id, { tagId: id, name });
    else this.chosen.delete(id);
    this.hasChange = true;
    // The map and the flag are plain fields, so the change shows only after a render is requested.
    this.requestRender();
  }

  private readonly confirm = (): void =>
    KIVNavigator.pop({ selectTagList: [...this.chosen.values()], list: this.props.list } satisfies GoodsTagChoice);

  override render(): ReactNode {
    // Groups without tags are hidden here, yet the confirmed answer still contains the full list.
    const groups = this.props.list.filter(({ children }) => children?.length);
    return (
      <OptionPanel title="选择标签">
        {groups.length === 0 ? (
          <KIVEmptyView tips="还没有标签" />
        ) : (
          <KivScrollView style={{ flex: 1, marginVertical: Sizes.dp16 }} showsVerticalScrollIndicator={false}>
            {groups.map((group) => this.renderGroup(group))}
          </KivScrollView>
        )}
        <ToolBar>
          <ToolBarButtonStyle1 text="确定" onClick={this.hasChange ? this.confirm : undefined} />
        </ToolBar>
      </OptionPanel>
    );
  }

  private renderGroup({ id, name, children = [] }: GoodsTagTypesItemListItem): ReactNode {
    return (
      <View key={id} style={{ gap: Sizes.dp8, paddingHorizontal: Sizes.dp16, paddingBottom: Sizes.dp16 }}>
        <KivText style={TextStyles.subTitleStyle2}>{name}</KivText>
        <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8 }}>
          {children.map((tag) => {
            // The state is read at render time, and the tap asks for its opposite: a checked tag
            // is removed, an unchecked one is added.
            const checked = this.chosen.has(tag.id ?? "");
            const onClick = () => this.onClick(tag, !checked);
            return <KivTag key={tag.id} text={tag.name} checked={checked} continuousClick onClick={onClick} />;
          })}
        </View>
      </View>
    );
  }
}
