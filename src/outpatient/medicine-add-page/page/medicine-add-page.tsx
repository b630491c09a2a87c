/*
 * Shows the prescription editor for a list of medicines and passes what the doctor does on to the
 * bloc. The constructor makes the bloc first and wraps it in a GroupsEditor, which serves the view
 * twice: as the context value and as the source of the rendered state. Finishing and going back
 * are requests to the bloc, so the page itself decides neither. Once mounted, it also listens to
 * the bloc's states to scroll the focused item into view.
 */
import { WillPopListener } from "@host";
import { createRef, type ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { KivText } from "@/base-ui/views/kiv-text";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { TextStyles } from "@/theme/text-styles";
import type { MedicineUsageInput } from "../../data/medicine-usage-params";
import { BaseMedicineAddPageBloc } from "../../prescription-editor/bloc/base-medicine-add-page-bloc";
import type { HerbalPanelOptions } from "../../prescription-editor/page/herbal-panel";
import { PrescriptionEditorView } from "../../prescription-editor/page/prescription-editor-view";
import { type MedicineAddOptions, MedicineAddPageBloc, ScrollToFocusItemState } from "../bloc/medicine-add-page-bloc";
import { GroupsEditor } from "./groups-editor";

export interface MedicineAddPageProps extends MedicineAddOptions, HerbalPanelOptions {
  /** The next medicine can be typed at once. */
  showFocus?: boolean | undefined;
}

/** Edits the medicines of one prescription that isn't on a consultation sheet. */
export class MedicineAddPage extends BaseBlocPage<MedicineAddPageBloc, MedicineAddPageProps> {
  private readonly editor: GroupsEditor;
  private readonly view = createRef<PrescriptionEditorView>();

  constructor(props: MedicineAddPageProps) {
    super(props);
    this.bloc = new MedicineAddPageBloc(props);
    // Wraps the bloc, so it must come after it. As a field it remains the same object over all
    // renders, and the context value stays stable.
    this.editor = new GroupsEditor(this.bloc);
  }

  /** Answers the edited medicines; nothing when the editor is left without them. */
  static show(props: MedicineAddPageProps): Promise<MedicineUsageInput | undefined> {
    return KIVNavigator.navigateToPage(<MedicineAddPage {...props} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe((state) => {
        // The ref is empty while renderContent draws nothing; a request to scroll is then dropped.
        if (state instanceof ScrollToFocusItemState) void this.view.current?.makeFocusItemVisible();
      })
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return this.props.medicineUsageParams.title ?? "";
  }
  override getAppBarBackIcon(): ReactNode {
    return <KivText style={TextStyles.t16NT6}>取消</KivText>;
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarButton key="finish" text="完成" onClick={() => this.bloc.requestSubmit()} />];
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override onBackClick(): void {
    this.bloc.requestBackPage();
  }

  /**
   * The listener leads the host's own way back through onBackClick, so that the bloc is asked
   * there, too.
   */
  override getAppBar(): ReactNode {
    return (
      <>
        <WillPopListener onWillPop={() => this.onBackClick()} />
        {super.getAppBar()}
      </>
    );
  }

  /**
   * An arrow function in a field keeps `this` and hands the view the same callback at each render.
   */
  private readonly add = (goods: GoodsInfo, groupId: number | undefined): void =>
    this.editor.requestAddMedicinePrescription(goods, groupId);

  override renderContent(): ReactNode {
    // Nothing is drawn until the bloc knows the medicine type. The strict comparison lets a type
    // of 0 through.
    if (this.bloc.currentState.medicineType === undefined) return null;
    const { isHideProcessInfo, isHideExpressInfo, searchClinicId, showFocus } = this.props;
    return (
      <BaseMedicineAddPageBloc.Context value={this.editor}>
        <PrescriptionEditorView
          ref={this.view}
          bloc={this.bloc}
          state={this.editor.currentState}
          autoFocus={showFocus}
          {...{ isHideProcessInfo, isHideExpressInfo, searchClinicId }}
          onAdd={this.add}
        />
      </BaseMedicineAddPageBloc.Context>
    );
  }
}
