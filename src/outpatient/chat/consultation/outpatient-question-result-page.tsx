/*
 * Shows a questionnaire as the patient filled it in: the chief complaint, the numbered answers and
 * the uploaded photos, each part as far as it exists. The data comes from the page's bloc, which
 * starts loading when the page is constructed; a reload asks it again. The chief complaint can be
 * copied to the clipboard, and photos can be handed to the caller, who decides what copying them
 * to the record means.
 */
import { type HostNode, View } from "@host";
import { createRef, type ReactNode } from "react";
import { errorToStr } from "@/base-business/error-text";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { OverlayTips } from "@/base-ui/toast/overlay-tips";
import { Toast } from "@/base-ui/toast/toast";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import type { QAItem } from "@/data/forms/form-utils";
import type { Attachment } from "@/outpatient/data/sheet-records";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { copyText } from "../conversation/message-menu";
import { OutpatientQuestionResultPageBloc } from "./outpatient-question-result-page-bloc";
import { PhotoGrid } from "./photo-grid";

/**
 * The result is ignored, so the callback has to report its own failures.
 */
export type CopyImage = (url: string) => unknown;

/**
 * `hasComplete` is what the caller knew at opening; the loaded form can still turn it to filled.
 * Leave out `onCopyImgToMedicalRecord` to show the photos without a button.
 */
interface QuestionResultProps {
  formId: string;
  hasComplete: boolean;
  onCopyImgToMedicalRecord?: CopyImage | undefined;
}

/** What a patient has answered to a questionnaire. */
export class OutpatientQuestionResultPage extends BaseBlocNetworkPage<
  OutpatientQuestionResultPageBloc,
  QuestionResultProps
> {
  /**
   * The initializer may read the props because class fields are set after the base constructor has
   * run.
   */
  override bloc = new OutpatientQuestionResultPageBloc(this.props.formId, this.props.hasComplete);
  /**
   * Marks the text itself, so that the copy tip can be placed by it.
   */
  private readonly chiefComplaintView = createRef<HostNode>();

  /**
   * Opens the page without waiting for it; the caller gets no answer when it closes.
   */
  static show(props: QuestionResultProps): void {
    void KIVNavigator.navigateToPage(<OutpatientQuestionResultPage {...props} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override getAppBarTitle(): string {
    // The general title stands in while the form is loading and for a form without a name.
    return this.bloc.currentState.questionForm?.formDetail?.name ?? "问诊单";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    void this.bloc.requestLoad();
  }

  /**
   * Offers a copy tip beside the text and copies once it is confirmed. A failed copy ends in a
   * toast, as the click handler doesn't await this method.
   */
  private async _copyChiefComplaintToClipboard(msg: string): Promise<void> {
    // Measured at each tap, because scrolling moves the text within the window.
    const anchor = await UiUtils.measureInWindow(this.chiefComplaintView.current);
    if (!(await OverlayTips.show("复制", anchor))) return;
    await copyText(msg).catch((error) => Toast.show(errorToStr(error), { warning: true }));
  }

  override renderContent(): ReactNode {
    const { questionForm, hasFill, qaLists } = this.bloc.currentState;
    // Nothing to draw before the form is there. An unfilled form still passes: it gets the hint
    // bar above whatever questions were extracted.
    if (!questionForm) return null;
    const { chiefComplaint, attachments = [] } = questionForm;
    return (
      <>
        {!hasFill && <HintBar text="患者还未填写" />}
        <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          {chiefComplaint ? this.renderChiefComplaint(chiefComplaint) : null}
          {qaLists.map((qaItem, index) => (
            <_QAItem key={index} qaItem={qaItem} index={index} />
          ))}
          {attachments.length > 0 && this.renderPhotos(attachments)}
        </KivScrollView>
      </>
    );
  }

  /**
   * A tap and a long press do the same. The ref sits on an inner view that shrinks to the width of
   * the text, so the tip is anchored to the words and not to the whole row.
   */
  private renderChiefComplaint(text: string): ReactNode {
    const offerCopy = () => void this._copyChiefComplaintToClipboard(text);
    return (
      <>
        <SectionTitle title="主诉" />
        <KivView style={{ padding: Sizes.listHorizontalMargin }} onClick={offerCopy} onLongClick={offerCopy}>
          <View ref={this.chiefComplaintView} style={{ alignSelf: "flex-start" }}>
            <KivText style={TextStyles.t16NT1}>{text}</KivText>
          </View>
        </KivView>
        <View style={{ height: Sizes.dp8, backgroundColor: Colors.window_bg }} />
        <SectionTitle title="问诊单" />
      </>
    );
  }

  private renderPhotos(photos: Attachment[]): ReactNode {
    // Without a callback `action` stays undefined and the grid draws no button. With one, a photo
    // that has no url is skipped, as there would be nothing to copy.
    const { onCopyImgToMedicalRecord: copy } = this.props;
    return (
      <View style={{ gap: Sizes.dp8, paddingVertical: Sizes.dp12, ...KIVStyles.listHorizontalPadding }}>
        <KivText style={TextStyles.t14NT2}>患者上传的图片</KivText>
        <PhotoGrid photos={photos} action={copy && { text: "添加到病历", onClick: ({ url }) => url && copy(url) }} />
      </View>
    );
  }
}

/**
 * The left margin insets the whole box, its bottom line included, while the right padding holds
 * back just the content, so the line runs on to the right edge.
 */
const ruled = () => ({
  ...KIVStyles.bottomLine,
  marginLeft: Sizes.listHorizontalMargin,
  paddingRight: Sizes.listHorizontalMargin,
});

const SectionTitle = ({ title }: { title: string }): ReactNode => (
  <View style={{ ...ruled(), justifyContent: "center", height: Sizes.dp40 }}>
    <KivText style={TextStyles.t16MT1}>{title}</KivText>
  </View>
);

/**
 * Numbers count from 1, so index 0 shows as "1." before its question. The minimum height keeps the
 * row from collapsing when the answer is empty.
 */
const _QAItem = ({ qaItem, index }: { qaItem: QAItem; index: number }): ReactNode => (
  <View style={{ ...ruled(), gap: Sizes.dp8, paddingVertical: Sizes.dp12 }}>
    <KivText style={TextStyles.t14NT2}>{`${index + 1}.${qaItem.question}`}</KivText>
    <KivText style={[TextStyles.t16NT1, { minHeight: Sizes.dp22 }]}>{qaItem.answer}</KivText>
  </View>
);
