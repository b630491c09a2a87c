/*
 * Shows groups of options in a bottom sheet and returns one chosen id for each group that is
 * shown. The state holds only what the user has tapped; the `choice` getter combines it with the
 * defaults and visibility rules of the groups. Both the rendering and the confirm button read that
 * getter, so what is highlighted is also what is returned. Groups are evaluated from top to
 * bottom, so a group can depend only on those before it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { OptionCell } from "@/base-ui/sheet/options-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { Toast } from "@/base-ui/toast/toast";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export enum DirectoryType {
  OutboundType = 0,
  OutletPharmacy = 1,
  ModeOfAllocation = 2,
  TypeOfAllocation = 3,
  /** the store room that receives */
  TransferPharmacy = 4,
}

/** The chosen option of each shown group. */
export interface DirectoryChoice {
  outboundType?: number;
  pharmacyNo?: number;
  allocationMode?: number;
  allocationType?: number;
  transferPharmacyNo?: number;
}

/**
 * Maps each type to its key in `DirectoryChoice`. The same key is used for the state and for the
 * result, so a new type needs an entry here.
 */
const members = {
  [DirectoryType.OutboundType]: "outboundType",
  [DirectoryType.OutletPharmacy]: "pharmacyNo",
  [DirectoryType.ModeOfAllocation]: "allocationMode",
  [DirectoryType.TypeOfAllocation]: "allocationType",
  [DirectoryType.TransferPharmacy]: "transferPharmacyNo",
} as const;

/** One group of options, of which one is chosen. */
export interface DirectoryParams {
  title: string;
  /**
   * Must be unique among the groups of a sheet, because it is the React key and also selects the
   * field that stores the choice.
   */
  type: DirectoryType;
  list: readonly { id: number; name: string }[];
  /** The choice until the user makes one. It may follow from those in the groups above. Undefined: the first option. */
  initial?: number | ((above: DirectoryChoice) => number | undefined) | undefined;
  /** if set, decides from the choices above whether the group is shown */
  isShow?: (choice: DirectoryChoice) => boolean;
}

/**
 * A room without a number gets the id 0, which is a valid choice here.
 */
export const pharmacyOptions = (rooms: readonly PharmacyListItem[]): DirectoryParams["list"] =>
  rooms.map(({ no = 0, name = "" }) => ({ id: no, name }));

interface Props {
  title: string;
  groups: readonly DirectoryParams[];
}

/** Asks for the type of a new order and its store rooms. */
export class InventoryDirectoryDialog extends BaseComponent<Props, DirectoryChoice> {
  /** what the user has chosen */
  override state: DirectoryChoice = {};

  /** Returns undefined if it is closed. */
  static show(props: Props): Promise<DirectoryChoice | undefined> {
    return showBottomSheet<DirectoryChoice>(<InventoryDirectoryDialog {...props} />);
  }

  /**
   * Computed anew on each access, so a change in an upper group immediately affects the defaults
   * and visibility of the lower ones.
   */
  private get choice(): DirectoryChoice {
    const choice: DirectoryChoice = {};
    for (const { type, list, initial, isShow } of this.props.groups) {
      // A hidden group adds no key, even if the user chose something in it earlier. That choice
      // stays in the state and counts again once the group is shown.
      if (isShow?.(choice) === false) continue;
      // `??` keeps a chosen id of 0, which `||` would replace with the default.
      const wanted = this.state[members[type]] ?? (typeof initial === "function" ? initial(choice) : initial);
      // An id that isn't in the list falls back to the first option: with ids 1 and 2, a wanted 5
      // gives 1. An empty list gives no choice, and the group is then not rendered.
      const chosen = list.find(({ id }) => id === wanted) ?? list[0];
      if (chosen) choice[members[type]] = chosen.id;
    }
    return choice;
  }

  private onConfirmInfo(): void {
    const { choice } = this;
    // Without the check for undefined, a sheet with neither store room group would count as having
    // two equal rooms and could not be confirmed.
    if (choice.pharmacyNo !== undefined && choice.pharmacyNo === choice.transferPharmacyNo)
      void Toast.show("不能选择相同的库房", { warning: true });
    else KIVNavigator.pop(choice);
  }

  /**
   * Uses three columns if they fill every row, otherwise two: 6 options make two rows of three, 4
   * make two rows of two.
   */
  private renderGroup({ title, type, list }: DirectoryParams, chosen: number): ReactNode {
    return (
      <View key={type} style={{ gap: Sizes.dp8 }}>
        <KivText style={TextStyles.t14NT2}>{title}</KivText>
        <GridView
          crossAxisCount={list.length % 3 === 0 ? 3 : 2}
          crossAxisSpacing={Sizes.dp8}
          mainAxisSpacing={Sizes.dp8}
        >
          {list.map(({ id, name }) => {
            const selected = chosen === id;
            return (
              <OptionCell key={id} selected={selected} onClick={() => this.setState({ [members[type]]: id })}>
                <KivText style={selected ? TextStyles.t16NM : TextStyles.t16NT1} numberOfLines={1}>
                  {name}
                </KivText>
              </OptionCell>
            );
          })}
        </GridView>
      </View>
    );
  }

  override render(): ReactNode {
    const { choice } = this;
    return (
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar(this.props.title)}
        <KivScrollView contentContainerStyle={{ gap: Sizes.dp16, padding: Sizes.listHorizontalMargin }}>
          {this.props.groups.map((group) => {
            const chosen = choice[members[group.type]];
            return chosen !== undefined && this.renderGroup(group, chosen);
          })}
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({ onClick: () => this.onConfirmInfo() })}
        <SafeAreaBottomView />
      </View>
    );
  }
}
