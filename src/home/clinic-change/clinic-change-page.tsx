/*
 * Lists the employee's clinics with an optional search bar, and starts a switch when a row is
 * tapped. The page holds no data of its own: it draws the bloc's current state and sends taps and
 * typed text back as requests. The constructor creates the bloc, which starts loading at once, and
 * mounting connects the loading status to the page. An employee without clinics, or one who
 * presses long, is offered a sign-out instead.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { PositiveSelectView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Spacer } from "@/base-ui/views/layout";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ClinicNodeType } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import { ClinicChangePageBloc, type ClinicDisplayItemData } from "./clinic-change-page-bloc";

interface Props {
  jumpUrl?: string | undefined;
  title?: string | undefined;
}

const HeadOfficeTag = (): ReactNode => (
  <View
    style={{
      marginLeft: Sizes.dp8,
      paddingHorizontal: Sizes.dp5,
      borderRadius: Sizes.dp3,
      backgroundColor: Colors.whiteSmoke,
    }}
  >
    <KivText style={TextStyles.t12NT2}>总部</KivText>
  </View>
);

/** Lets the employee switch to another of his clinics. */
export class ClinicChangePage extends BaseBlocNetworkPage<ClinicChangePageBloc, Props> {
  /**
   * `jumpUrl` is handed over once, here; the bloc keeps it for the later switch.
   */
  constructor(props: Props) {
    super(props);
    this.bloc = new ClinicChangePageBloc(props.jumpUrl);
  }

  override getAppBarTitle(): string {
    return this.props.title ?? `选择${runtimeConstants.PRODUCT_NAME}`;
  }
  override getAppBarBackIconStatus(): boolean {
    // there is nothing to go back to before the first clinic is chosen
    return !!userCenter.clinic;
  }
  /**
   * The icon follows the matching rows, so it is missing before loading has succeeded and while a
   * search finds nothing. The search bar depends on `showSearch` instead, so it stays and the text
   * can still be changed.
   */
  override getRightAppBarIcons(): ReactNode[] {
    if (!this.bloc.currentState.matchDataList?.length) return [];
    return [
      <AppBarIcon
        key="switch_clinics_key"
        name="Search"
        label="搜索门店"
        onClick={() => this.bloc.requestUpdateSearchState()}
      />,
    ];
  }
  override onLongClick(): void {
    void this._loginInAgain();
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Tests `dataList`, not `matchDataList`: a search without a match isn't an empty page, and
    // `renderContent` has its own hint for it.
    BlocHelper.connectLoadingStatus(this.bloc, this, ({ dataList }) => !dataList?.length);
  }

  override reloadData(): void {
    void this.bloc.requestLoad();
  }

  /**
   * Only the positive answer signs out; any other way of ending the question changes nothing.
   */
  private async _loginInAgain(): Promise<void> {
    const answer = await showQueryDialog("退出后重新登录？", "", "退出登录");
    if (answer === DialogIndex.positive) await userCenter.logout();
  }

  override emptyContent(): ReactNode {
    return (
      <KivView style={{ flex: 1 }} onClick={() => this._loginInAgain()}>
        <KIVEmptyView tips="您还没有加入任何门店，点击重新登录" />
      </KivView>
    );
  }

  override renderContent(): ReactNode {
    const { matchDataList, showSearch } = this.bloc.currentState;
    // Undefined means that no load has succeeded yet. An empty array is different: it goes on to
    // the branch with the hint below.
    if (!matchDataList) return null;
    return (
      <View style={{ flex: 1 }}>
        {showSearch && (
          <AppSearchBar
            placeholder="输入门店名称"
            showBackIcon={false}
            autoFocus={false}
            onChangeText={(text) => this.bloc.requestFilterSearchContent(text)}
          />
        )}
        {matchDataList.length > 0 ? (
          <KivListView
            dataSource={matchDataList}
            getRowKey={String}
            renderRow={(data: ClinicDisplayItemData, index) => this._renderRow(data, index)}
          />
        ) : (
          <KIVEmptyView tips="没有匹配的门店" style={{ alignItems: "center", paddingTop: Sizes.dp80 }} />
        )}
      </View>
    );
  }

  /**
   * `index` counts in `matchDataList`, so the last row is judged by what is shown, not by the full
   * list. For the unfiltered rows a, a1, a2 of one chain and then a single clinic, a and a1 get a
   * line below, a2 gets the gap between groups, and the single clinic gets neither, as nothing
   * follows it.
   */
  private _renderRow(data: ClinicDisplayItemData, index: number): ReactNode {
    const { clinicId, title, clinic, type, isGroupLast } = data;
    // Before a first clinic is chosen `chosenClinicId` is undefined. A row's id is always a
    // string, if need be an empty one, so then no row is marked.
    const chosen = clinicId === this.bloc.currentState.chosenClinicId;
    const isLast = index === this.bloc.currentState.matchDataList!.length - 1;
    return (
      <View style={{ marginBottom: isGroupLast && !isLast ? Sizes.dp8 : 0, backgroundColor: Colors.white }}>
        <KivView
          style={{
            ...KIVStyles.rowAlignCenter,
            ...(!isGroupLast && KIVStyles.bottomLine),
            minHeight: Sizes.listItemHeight,
            marginLeft: Sizes.listHorizontalMargin,
            paddingRight: Sizes.listHorizontalMargin,
            paddingVertical: Sizes.dp8,
          }}
          onClick={() => this.bloc.requestSwitchClinic(clinic)}
        >
          <KivText style={[chosen ? TextStyles.t16NM : TextStyles.t16NT1, { flexShrink: 1 }]}>{title}</KivText>
          {type === ClinicNodeType.chainAdmin && <HeadOfficeTag />}
          <Spacer />
          {chosen && <PositiveSelectView size={Sizes.dp16} />}
        </KivView>
      </View>
    );
  }
}
