/*
 * Shows the business scopes as two lists in a bottom panel and returns the selection when the user
 * confirms. Taps go to the bloc, whose new state is drawn again, and the confirm button pops the
 * panel with the selected scopes. The promise from `show` delivers what was popped.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { BlocHelper } from "@/bloc/bloc-helper";
import type { BusinessScopeList } from "@/user-center/business-scope";
import { InventoryBusinessScopeDialogBloc } from "./inventory-business-scope-dialog-bloc";
import { OptionPanel } from "./option-panel";
import { TwoLevelLists } from "./two-level-lists";

interface Props {
  /** the goods' scopes so far */
  businessScopeItem?: BusinessScopeList[] | undefined;
}

/** Lets the user choose the business scope of a goods. */
export class InventoryBusinessScopeDialog extends BaseBlocNetworkView<InventoryBusinessScopeDialogBloc, Props> {
  /**
   * The scopes passed in are read once, when the dialog is created; from then on the bloc holds
   * the selection.
   */
  override bloc = new InventoryBusinessScopeDialogBloc(this.props.businessScopeItem);

  static show(props: Props = {}): Promise<BusinessScopeList[] | undefined> {
    return showBottomPanel(
      <OptionPanel title="所属经营范围">
        <InventoryBusinessScopeDialog {...props} />
      </OptionPanel>,
      { topMaskHeight: pxToDp(200) },
    );
  }

  override componentDidMount(): void {
    // The predicate treats a loaded state without first-level scopes as empty.
    BlocHelper.connectLoadingStatus(this.bloc, this, (state) => state.firstLevelClassification.length === 0);
  }

  override reloadData(): void {
    void this.bloc.requestLoad();
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { firstLevelClassification, secondLevelClassification, firstClassScopeId, businessScopeId } =
      bloc.currentState;
    // Scopes are compared by id because the bloc lists copies from the dictionary, which are other
    // objects than the goods' own scopes. Several rows can be marked at first, as a goods may come
    // with more than one scope.
    const rowOf = ({ id, name }: BusinessScopeList) => ({
      name,
      isChosen: businessScopeId?.some((chosen) => chosen.id === id),
    });
    // The confirm button has no handler while nothing is selected. It returns the selection
    // unchanged if the user made no new choice.
    return (
      <>
        <TwoLevelLists
          first={firstLevelClassification.map((scope) => ({
            ...rowOf(scope),
            isOpen: scope.id === firstClassScopeId,
            hasArrow: !!scope.children?.length,
            onClick: () => void bloc.requestSelectSourceType(scope),
          }))}
          second={secondLevelClassification.map((scope) => ({
            ...rowOf(scope),
            onClick: () => void bloc.requestSelectSubtype(scope),
          }))}
        />
        <ToolBar>
          <ToolBarButtonStyle1
            text="确定"
            onClick={businessScopeId?.length ? () => KIVNavigator.pop(businessScopeId) : undefined}
          />
        </ToolBar>
      </>
    );
  }
}
