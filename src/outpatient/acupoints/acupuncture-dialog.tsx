/*
 * Lets the doctor pick acupuncture points from a tree and answers the picked ones when the panel
 * closes. The bloc owns the tree, the selection and any loading error, while the component itself
 * only remembers which group is open. Taps in the tree and on the chosen tags go to the bloc as
 * requests, and the next render shows the result. A special state from the bloc isn't about
 * content: it asks for the strip of chosen points to scroll to one of them.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { KIVNetworkErrorView } from "@/base-ui/pages/network-view";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { AcuPointsItem } from "../data/prescription/prescription-forms";
import type { AcupunctureNode } from "../data/reference/cdss-records";
import { TreeSelect } from "../prescription-editor/pharmacy/tree-select";
import { AcupuncturePageBloc, ScrollToAcupunctureState } from "./acupuncture-page-bloc";

interface Props {
  list: readonly AcuPointsItem[];
}

/** Headings with the points below each. A group without parts has one section that needs no heading. */
function sectionsOf({ children = [] }: AcupunctureNode): { title?: string | undefined; points: AcupunctureNode[] }[] {
  const sections: ReturnType<typeof sectionsOf> = [];
  for (const node of children) {
    // A marked node is only a heading; it starts with an empty array that the plain points after
    // it fill. So the order of the children carries meaning.
    if (node.__isSecondary) sections.push({ title: node.name, points: [] });
    else if (node.children?.length) sections.push({ title: node.name, points: node.children });
    else {
      // Points that come before any heading get a section without a title. Children P1, heading H,
      // P2 give two sections: an untitled one with P1, and H with P2.
      if (sections.length === 0) sections.push({ points: [] });
      sections.at(-1)!.points.push(node);
    }
  }
  return sections;
}

/** The dialog in which the doctor chooses the acupuncture points for a treatment. */
export class AcupunctureDialog extends BaseBlocComponent<AcupuncturePageBloc, Props, { group: number }> {
  /** Answers the chosen points, in their order, with names and types; nothing when the dialog is closed. */
  static show(list: readonly AcuPointsItem[]): Promise<AcupunctureNode[] | undefined> {
    return showBottomPanel(<AcupunctureDialog list={list} />);
  }

  /**
   * An index into the loaded groups. It starts with the first one and is used before the tree has
   * arrived, too.
   */
  override state = { group: 0 };
  /**
   * Empty while no point is chosen, because the strip isn't rendered then.
   */
  private readonly chosen = createRef<KivScrollView>();

  constructor(props: Props) {
    super(props);
    this.bloc = new AcupuncturePageBloc(props.list);
  }

  /**
   * The subscription is bound to the component and ends with it.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe((state) => {
        // Other states only change what is rendered. This one is acted on once, when it arrives.
        if (!(state instanceof ScrollToAcupunctureState)) return;
        // The views in the strip carry the point's name as their scrollName, which is what the key
        // is looked up by. Without a strip the call is skipped.
        this.chosen.current?.scrollChildToVisible(state.focusKey ?? "");
      })
      .addToDisposableBag(this);
  }

  override renderContent(): ReactNode {
    // Three situations follow from the state: a tree, an error, or neither, which means that
    // loading is still going on. Until the tree is there, the confirm button has no action, so a
    // selection can't be handed over early.
    const { acupunctureItems, selectList } = this.bloc.currentState;
    const count = selectList.size;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("选择穴位")}
        {acupunctureItems ? this.renderTree(acupunctureItems) : this.renderStatus()}
        {/* below the tree, which must not move under the finger */}
        {count > 0 && this.renderChosen(selectList.values())}
        <ToolBar>
          <ToolBarButtonStyle1
            text={count > 0 ? `确定（${count}）` : "确定"}
            onClick={acupunctureItems && (() => this.bloc.requestExportSubmit())}
          />
        </ToolBar>
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderStatus(): ReactNode {
    const { loadError } = this.bloc.currentState;
    // The tap reloads only after an error. While loading it does nothing, so impatient taps don't
    // start more requests.
    return (
      <KivView
        style={{ ...KIVStyles.centerChild, flex: 1 }}
        onClick={loadError === undefined ? undefined : () => this.bloc.requestReloadData()}
      >
        {loadError === undefined ? (
          <LoadingView size={Sizes.dp24} color={Colors.mainColor} />
        ) : (
          <KIVNetworkErrorView error={loadError} canRefresh />
        )}
      </KivView>
    );
  }

  /**
   * Each tag sends the same request as a point in the tree, but with true as the second argument.
   * Names serve as keys, so they must differ among the chosen points.
   */
  private renderChosen(points: readonly AcupunctureNode[]): ReactNode {
    return (
      <KivScrollView
        ref={this.chosen}
        style={{ flex: 0, maxHeight: pxToDp(100), ...KIVStyles.topLine }}
        contentContainerStyle={{ ...wrap(), paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp10 }}
      >
        {points.map((point) => (
          <View key={point.name} scrollName={point.name}>
            <KivTag
              text={point.name}
              checked
              continuousClick
              style={{ paddingRight: Sizes.dp8 }}
              onClick={() => this.bloc.requestAddToList(point, true)}
            >
              <IconFontView name="cross_small" size={Sizes.dp14} color={Colors.mainColor} />
            </KivTag>
          </View>
        ))}
      </KivScrollView>
    );
  }

  /**
   * The scroll view is keyed by the group: another group gets a new one, which starts at the top
   * instead of keeping the former position. If there are no groups at all, an empty node takes
   * their place and gives no sections.
   */
  private renderTree(groups: readonly AcupunctureNode[]): ReactNode {
    const { group } = this.state;
    return (
      <TreeSelect
        categoryList={groups.map(({ name = "" }) => name)}
        selectCategory={group}
        categoryWidth={pxToDp(116)}
        onCategoryChanged={(index) => this.setState({ group: index })}
      >
        <KivScrollView key={group} contentContainerStyle={{ padding: Sizes.dp12 }}>
          {sectionsOf(groups[group] ?? {}).map(({ title, points }, index) => (
            <View key={index} style={{ marginBottom: Sizes.dp12 }}>
              {title && <KivText style={[TextStyles.subTitleStyle2, { marginBottom: Sizes.dp6 }]}>{title}</KivText>}
              <View style={wrap()}>{points.map((point) => this.renderPoint(point))}</View>
            </View>
          ))}
        </KivScrollView>
      </TreeSelect>
    );
  }

  private renderPoint(point: AcupunctureNode): ReactNode {
    // Asked of the selection at each render, so a point dropped in the strip is also unchecked
    // here.
    const isChosen = this.bloc.currentState.selectList.has(point);
    return (
      <KivTag
        key={point.name}
        text={point.name}
        checked={isChosen}
        continuousClick
        onClick={() => this.bloc.requestAddToList(point, false)}
      />
    );
  }
}

/**
 * A constant isn't usable before its line has run, but this is called only while rendering, when
 * the module has long been loaded. The literal types are needed for the result to fit a style.
 */
const wrap = () => ({ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8 }) as const;
