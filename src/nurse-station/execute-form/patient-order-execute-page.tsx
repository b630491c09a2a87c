/*
 * Draws the execution form and leaves the decisions to its bloc: taps call request methods, and
 * the cards are built from the bloc's current state. The mode fixes once whether this is a new
 * execution or a correction, which selects the title, the undo button, the listed items and the
 * action of the bottom button. Besides drawing, the page listens for `ScrollToGroup` to bring an
 * added group into view.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { delay, filter } from "rxjs";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { AddButton, SheetCard } from "@/base-ui/panel/sheet-card";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { executedLines } from "../records/executed-items";
import { ExecuteEffectGroupView } from "./execute-effect-group-view";
import { chosenLines, ExecutionCard, HomeCareCard, RecordCard } from "./form-cards";
import { type ExecuteFormOptions, PatientOrderExecutePageMode, ScrollToGroup } from "./form-state";
import { PatientOrderExecutePageBloc } from "./patient-order-execute-page-bloc";

/**
 * Names of the empty views at the top and bottom of the scroll view, by which
 * `scrollChildToVisible` finds its targets.
 */
const [start, end] = ["start", "end"];
/** milliseconds until the new group is drawn */
const untilDrawn = 100;

/** Records an execution, or changes the texts of an earlier one. */
export class PatientOrderExecutePage extends BaseBlocNetworkPage<PatientOrderExecutePageBloc, ExecuteFormOptions> {
  private readonly _scrollView = createRef<KivScrollView>();
  private readonly isNew = this.props.mode !== PatientOrderExecutePageMode.modify;

  constructor(props: ExecuteFormOptions) {
    super(props);
    this.bloc = new PatientOrderExecutePageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
    // When this state arrives, the added group is not drawn yet, and scrolling at once would stop
    // short of it. The subscription ends with the page.
    this.bloc.state
      .pipe(
        filter((state) => state instanceof ScrollToGroup),
        delay(untilDrawn),
      )
      .subscribe(() => this._scrollView.current?.scrollChildToVisible(end, start, end))
      .addToDisposableBag(this);
  }

  override pageName(): string {
    return this.isNew ? "执行" : "修改执行记录";
  }
  override getAppBarTitle(): string {
    const { name } = this.props.patient ?? {};
    return this.isNew ? `${name ? `为${name}` : ""}执行` : "修改执行记录";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override getRightAppBarIcons(): ReactNode[] {
    return this.isNew
      ? []
      : [<AppBarButton key="undo" text="撤销" onClick={() => this.bloc.requestUndoEffectInfo()} />];
  }
  override reloadData(): void {
    void this.bloc.requestReload();
  }
  /**
   * The bloc decides whether the page may close, since there may be unsaved input or a running
   * request.
   */
  override onBackClick(): void {
    void this.bloc.requestBack();
  }

  override renderContent(): ReactNode {
    const { bloc, isNew } = this;
    // The empty default stands for a missing record. For a new execution the lines come from the
    // current choice, so they follow the product dialog; for a correction they come from the
    // record passed in.
    const { executeDetailInfo = {}, isHospitalizationSheet } = this.props;
    const { executeProductMap, effectStatus } = bloc.currentState;
    return (
      <>
        <KivScrollView ref={this._scrollView} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <View scrollName={start} />
          <ExecutionCard
            bloc={bloc}
            lines={isNew ? chosenLines(executeProductMap) : executedLines(executeDetailInfo)}
          />
          <RecordCard bloc={bloc} />
          {isHospitalizationSheet && <HomeCareCard bloc={bloc} />}
          {effectStatus && this.renderGroups()}
          <View scrollName={end} style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({
          text: isNew ? "确认执行" : "保存",
          onClick: () => (isNew ? bloc.requestSubmitEffectInfo() : bloc.requestSaveEffect()),
        })}
      </>
    );
  }

  private renderGroups(): ReactNode {
    // A group that has no id yet is keyed by its position in the list.
    const { bloc } = this;
    return (
      <>
        {bloc.currentState.executeEffectGroups.map((group, index) => (
          <ExecuteEffectGroupView key={group.id ?? index} bloc={bloc} group={group} />
        ))}
        <SheetCard>
          <View style={KIVStyles.rowAlignCenter}>
            <AddButton text="添加治疗记录" onClick={() => bloc.requestAddExecuteEffectGroup()} />
          </View>
        </SheetCard>
      </>
    );
  }
}
