/*
 * Shows one consultation chat and turns the doctor's taps into requests. The URL gives the ids
 * from which the page builds its bloc, and what is drawn here is read from that bloc's current
 * state: first nothing, then the patient header with the conversation below it. A tap in the tool
 * box goes through `onClickItem`, which may stop it if the consultation has ended, and is then
 * answered by the bloc, by the mounted chat view, or by a sheet or page of its own. Steps that
 * change the consultation outside the bloc are followed by a reload, so that the page catches up.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { AppBarLink } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { BlocHelper } from "@/bloc/bloc-helper";
import { CommonReplyMsgType } from "@/outpatient/data/online/im-codes";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { Colors } from "@/theme/colors";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { type ChatTool, ChatToolBox } from "../conversation/chat-tool-box";
import { ConversationChatView } from "../conversation/conversation-chat-view";
import { QuickReplayBottomSheet } from "../quick-replies/quick-replay-bottom-sheet";
import { OutpatientCamera2outpatientPage } from "./outpatient-camera2outpatient-page";
import { OutpatientChatHeaderView } from "./outpatient-chat-header-view";
import { OutpatientChatPageBloc } from "./outpatient-chat-page-bloc";
import { OutpatientPromotionBottomSheet } from "./outpatient-promotion-bottom-sheet";

/**
 * The ids tie an entry in `tools` to its case in `onClickItem`. A new tool needs both: without a
 * case, a tap would fold the panel and do nothing more.
 */
enum _ToolBoxItemId {
  outpatientSheet = 0,
  onlinePrescription = 1,
  cameraToPrescription = 2,
  quickReplay = 3,
  image = 4,
  refund = 5,
  promotion = 6,
  finish = 7,
}

const tools: ChatTool<_ToolBoxItemId>[] = [
  { id: _ToolBoxItemId.outpatientSheet, title: "门诊单", icon: "stethoscope" },
  { id: _ToolBoxItemId.onlinePrescription, title: "在线开方", icon: "prescription" },
  { id: _ToolBoxItemId.cameraToPrescription, title: "拍照开方", icon: "camera" },
  { id: _ToolBoxItemId.quickReplay, title: "快捷回复", icon: "quick_reply" },
  { id: _ToolBoxItemId.image, title: "图片", icon: "image" },
  { id: _ToolBoxItemId.refund, title: "退咨询费", icon: "refund" },
  { id: _ToolBoxItemId.promotion, title: "赠送时长", icon: "gift" },
  { id: _ToolBoxItemId.finish, title: "结束咨询", icon: "finish" },
];

/** The tools that still work after the chat has ended, so that the doctor can complete the sheet. */
const sheetTools = [_ToolBoxItemId.outpatientSheet, _ToolBoxItemId.cameraToPrescription];

/**
 * Ends a promise that nobody awaits: a rejection becomes a warning toast instead of an unhandled
 * one.
 */
const warn = (error: unknown) => Toast.show(errorSummary(error), { warning: true });

/** A doctor's chat with a patient who has paid for a consultation. `params` is the URL that names it. */
export class OutpatientChatPage extends BaseBlocNetworkPage<OutpatientChatPageBloc, { params: string }> {
  /**
   * Filled while the conversation is mounted. Sending text or images and folding the panel go
   * through this ref, not through the bloc.
   */
  private readonly _chatView = createRef<ConversationChatView>();

  constructor(props: { params: string }) {
    super(props);
    const params = UrlUtils.getUrlParams(props.params);
    // Built in the constructor because the app bar and `renderContent` read
    // `this.bloc.currentState` from the first render on.
    this.bloc = new OutpatientChatPageBloc(params.get("id"), params.get("conversationId"));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  protected override isNamedBy(url: string): boolean {
    return this.bloc.isNamedBy(url);
  }

  override getAppBarTitle(): string {
    return "在线问诊";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    void this.bloc.requestLoad();
  }
  override getRightAppBarIcons(): ReactNode[] {
    // No buttons until the details are there. While the consultation runs the doctor can send a
    // questionnaire; once it has ended, the outpatient sheet takes that place.
    const { detailData, isFinished } = this.bloc.currentState;
    if (!detailData) return [];
    return [
      isFinished ? (
        <AppBarLink key="sheet" text="门诊单" onClick={() => void this.bloc.requestAddOutpatientInvoice()} />
      ) : (
        <AppBarLink key="question" text="发问诊单" onClick={() => void this.sendQuestionForm().catch(warn)} />
      ),
    ];
  }

  /**
   * Loads the questionnaires for the patient's sex, lets the doctor pick one and sends it by its
   * id. It stops quietly if the load gives nothing or the sheet is closed without a choice.
   */
  private async sendQuestionForm(): Promise<void> {
    const { detailData } = this.bloc.currentState;
    const forms = await loadToOpen(() => OutpatientAgent.getConsultationQuestionForms(detailData?.patient?.sex));
    if (!forms) return;
    // A form without a name keeps its place as an empty text, because the sheet answers with
    // positions that must match `forms`.
    const options = forms.map(({ name }) => name ?? "");
    const [chosen] = (await showOptionsBottomSheet({ title: "发送问诊单", options, emptyText: "暂无问诊单" })) ?? [];
    // Compare with undefined, not by truthiness: picking the first form answers [0], and 0 is a
    // valid position.
    if (chosen !== undefined) await this.bloc.requestSendQuestionForm(forms[chosen]!.id!);
  }

  /** Whether the consultation has ended; if so, tells the doctor. */
  private _checkForFinishStatus(): boolean {
    const { isFinished } = this.bloc.currentState;
    if (isFinished) void Toast.show("咨询已结束", { warning: true });
    return isFinished;
  }

  private async onClickItem(id: _ToolBoxItemId): Promise<unknown> {
    // The list is checked first, so that tools which still work after the end neither stop here
    // nor raise the toast.
    if (!sheetTools.includes(id) && this._checkForFinishStatus()) return;
    const { bloc } = this;
    // The details and the chat view can be taken for granted: the tool box is built by the chat
    // view, which `renderContent` draws once `detailData` is present.
    const sheet = bloc.currentState.detailData!;
    const chat = this._chatView.current!;
    void chat.hideExpandPanel();
    switch (id) {
      case _ToolBoxItemId.outpatientSheet:
        return bloc.requestAddOutpatientInvoice();
      case _ToolBoxItemId.onlinePrescription:
        return bloc.requestAddOutpatientInvoice(true);
      case _ToolBoxItemId.cameraToPrescription: {
        const isStored = await KIVNavigator.navigateToPage(<OutpatientCamera2outpatientPage detailData={sheet} />);
        // Reload if the camera page reports something stored; going back without storing leaves
        // the chat as it is.
        return isStored && bloc.requestReload();
      }
      case _ToolBoxItemId.quickReplay: {
        const text = await QuickReplayBottomSheet.show(CommonReplyMsgType.onlineConsultation);
        // Closing the sheet without a text sends nothing.
        return text && chat.requestSendText(text);
      }
      case _ToolBoxItemId.image:
        return chat.requestSendImage().catch(warn);
      case _ToolBoxItemId.refund:
        return bloc.requestRefund();
      case _ToolBoxItemId.promotion:
        // The sheet measures its gift against `givenBefore`, with a missing value counted as 0: 30
        // minutes before and 60 read later mean 30 were given. It answers undefined if nothing was
        // given, and then no reload follows. `readGivenTime` is handed over without its bloc, so
        // it can use `this` only if it is bound.
        return (
          (await OutpatientPromotionBottomSheet.show({
            consultationId: sheet.consultationSheet!.id!,
            givenBefore: sheet.consultationSheet!.promotionServiceTime ?? 0,
            readGiven: bloc.readGivenTime,
          })) && bloc.requestReload()
        );
      case _ToolBoxItemId.finish:
        return bloc.requestFinish();
    }
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { detailData, isFinished } = bloc.currentState;
    // Both parts are needed, as the header takes the details and the conversation its own bloc.
    // The conversation id is the key below, so another conversation mounts a fresh chat view
    // instead of inheriting the old one's state.
    if (!detailData || !bloc.chatViewBloc) return null;
    return (
      <View style={{ flex: 1, overflow: "hidden" }}>
        <OutpatientChatHeaderView data={detailData} />
        <ConversationChatView
          key={bloc.chatViewBloc.conversationId}
          ref={this._chatView}
          bloc={bloc.chatViewBloc}
          isFinished={isFinished}
          expandPanelBuilder={() => <ChatToolBox tools={tools} onClickItem={(id) => void this.onClickItem(id)} />}
          onAddImageToMedicalRecord={bloc.requestAddImageToMedicalRecord}
          onRevokeMessage={(message) => bloc.requestRevokeMessage(message)}
        />
      </View>
    );
  }
}
