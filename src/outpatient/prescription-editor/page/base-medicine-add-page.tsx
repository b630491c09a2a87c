/*
 * Frames the prescription editor with a title that switches the pharmacy, a finish button and a
 * guarded back button. The page holds no data of its own: it draws the bloc's current state and
 * turns taps into requests to the bloc. The one thing it does directly is to call the editor
 * through a ref, to scroll to the focused item and to close a search.
 */
import { createRef, type ReactNode } from "react";
import { AppBarButton, CancelText } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { conversionTypeList } from "../../data/outpatient-constants";
import type { PrescriptionEditorOptions } from "../../invoice/bloc/sheet-pages";
import { BaseMedicineAddPageBloc, ScrollToFocusItemState } from "../bloc/base-medicine-add-page-bloc";
import { titleOf } from "./editor-title";
import { PrescriptionEditorView } from "./prescription-editor-view";

/**
 * The western form serves as the common type for all kinds of prescription; what is special to
 * herbs is read from the state's chineseForm.
 */
type Options = PrescriptionEditorOptions<PrescriptionWesternForm>;

/** Writes one prescription of a consultation sheet: western medicines, infusions or herbs. */
export class BaseMedicineAddPage extends BaseBlocPage<BaseMedicineAddPageBloc, Options> {
  /** Answers the edited form; nothing when the page is left without a change. */
  static show<Form extends PrescriptionWesternForm>(
    options: PrescriptionEditorOptions<Form>,
  ): Promise<Form | undefined> {
    return KIVNavigator.navigateToPage(<BaseMedicineAddPage {...options} />);
  }

  /**
   * Empty until the form is there and the editor is drawn, so every use has to allow for null.
   */
  private readonly editor = createRef<PrescriptionEditorView>();

  constructor(props: Options) {
    super(props);
    // The options are read once, when the page is created; props that change later don't reach the
    // bloc from here.
    this.bloc = new BaseMedicineAddPageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe((state) => {
        // Scrolling is a single event rather than something to draw, so it is recognised by the
        // class of the emitted state; other states are ignored here.
        if (state instanceof ScrollToFocusItemState) void this.editor.current?.makeFocusItemVisible();
      })
      .addToDisposableBag(this);
  }

  override pageName(): string {
    return this.props.title;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override getAppBarBackIcon(): ReactNode {
    return this.props.hasCancelText ? <CancelText /> : undefined;
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override onBackClick(): void {
    // The first press closes a running search and the next one asks to leave. Before the editor is
    // drawn the ref is empty, which counts as no search, so the request goes to the bloc at once.
    if (!this.editor.current?.closeResults()) this.bloc.requestBackPage();
  }

  /** The title names the pharmacy, unless it is the clinic's own. A tap chooses another pharmacy. */
  override getAPPBarCustomTitle(): ReactNode {
    // The arrow appears when isOpenCoClinic is set, but the tap is passed on in either case, so
    // the bloc has to decide what it does.
    const { bloc } = this;
    return (
      <KivView
        airTestKey="切换药房"
        style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, maxWidth: "100%", gap: Sizes.dp4 }}
        onClick={() => bloc.requestNewModifyPharmacyType()}
      >
        <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]} numberOfLines={1}>
          {titleOf(this.props.title, bloc.currentState)}
        </KivText>
        {bloc.currentState.isOpenCoClinic && <IconFontView name="arrow_down" size={Sizes.dp14} color={Colors.T4} />}
      </KivView>
    );
  }

  override getRightAppBarIcons(): ReactNode[] {
    // Submitting is left to the bloc, so the page neither checks the form nor closes itself here.
    return [<AppBarButton key="finish" text="完成" onClick={() => this.bloc.requestSubmit()} />];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { currentState: state } = bloc;
    // Without a form there is nothing to edit, so the content stays blank while the title and the
    // buttons are already there.
    if (!state.formDetail) return null;
    return (
      <PrescriptionEditorView
        ref={this.editor}
        bloc={bloc}
        state={state}
        header={state.canCountAsHerbs && this.renderChineseGranulePanel()}
      />
    );
  }

  /** Shows whether the amounts below are those of the herbs or of the granules that replace them. */
  private renderChineseGranulePanel(): ReactNode {
    // A prescription without a herb form or without a rule is shown as chineseGranule. The rule is
    // used as an index into conversionTypeList, whose order therefore has to follow the enum; a
    // value without an entry leaves the content empty.
    const { eqConversionRule = ChineseMedicineSpecType.chineseGranule } = this.bloc.currentState.chineseForm ?? {};
    return (
      <ListSettingItem
        title="颗粒用量"
        content={conversionTypeList[eqConversionRule]?.label}
        itemStyle={ListSettingItemStyle.expandIcon}
        bottomLine
        style={{ minHeight: Sizes.dp44, paddingHorizontal: 0 }}
        onClick={() => this.bloc.requestSelectChineseGranuleOptions()}
      />
    );
  }
}
