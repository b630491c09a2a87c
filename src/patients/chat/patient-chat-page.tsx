/*
 * Draws the chat with a patient: the patient's details on top, the conversation below, and over it
 * a panel for an open appointment request. The bloc loads and decides; the page passes taps on to
 * it, to the conversation view through a ref, or to other pages. Registration tools and the
 * request panel depend on the same permission.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { AppBarLink } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { openLate } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { BlocHelper } from "@/bloc/bloc-helper";
import { type ChatTool, ChatToolBox } from "@/outpatient/chat/conversation/chat-tool-box";
import { ConversationChatView } from "@/outpatient/chat/conversation/conversation-chat-view";
import { QuickReplayBottomSheet } from "@/outpatient/chat/quick-replies/quick-replay-bottom-sheet";
import { CommonReplyMsgType } from "@/outpatient/data/online/im-codes";
import { Colors } from "@/theme/colors";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { ModuleIds } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import { callPatient } from "@/views/patient/call-patient";
import { PatientInfoWithTags } from "../history/patient-info-with-tags";
import { PatientChatPageBloc } from "./patient-chat-page-bloc";
import { RegNearestCreatedPanel } from "./reg-nearest-created-panel";

enum ToolBoxItemId {
  image = 0,
  quickReplay = 1,
  call = 2,
  quickReq = 3,
  kanban = 4,
}

/**
 * These tools are offered to everyone who can open the chat.
 */
const chatTools: ChatTool<ToolBoxItemId>[] = [
  { id: ToolBoxItemId.image, title: "图片", icon: "image" },
  { id: ToolBoxItemId.quickReplay, title: "快捷回复", icon: "quick_reply" },
  { id: ToolBoxItemId.call, title: "拨打电话", icon: "phone" },
];
/**
 * Added only for those who may register patients, which makes five tools instead of three.
 */
const frontDeskTools: ChatTool<ToolBoxItemId>[] = [
  { id: ToolBoxItemId.quickReq, title: "快速挂号", icon: "ticket" },
  { id: ToolBoxItemId.kanban, title: "预约看板", icon: "calendar" },
];

interface PatientChatProps {
  patientId: string;
  conversationId?: string | undefined;
  /** the request for an appointment that is answered first */
  requestId?: string | undefined;
}

/** The clinic's WeChat conversation with a patient. */
export class PatientChatPage extends BaseBlocNetworkPage<PatientChatPageBloc, PatientChatProps> {
  /**
   * The props are read once, when the page is created; later changes to them don't reach the bloc.
   */
  override bloc = new PatientChatPageBloc(this.props.patientId, this.props.conversationId, this.props.requestId);
  private readonly chatView = createRef<ConversationChatView>();

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  /** Banners name the conversation by the address of the other kind of chat. */
  protected override isNamedBy(url: string): boolean {
    // The id is undefined until the conversation has been found.
    const { conversationId } = this.bloc.conversationChatViewBloc ?? {};
    return UrlUtils.names(url, URLProtocols.OUTPATIENT_NET_OUTPATIENT, [conversationId]);
  }

  override getAppBarTitle(): string {
    return "微信沟通";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    void this.bloc.requestLoad();
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarLink key="details" text="详情" onClick={() => void this.openDetails()} />];
  }

  private async openDetails(): Promise<void> {
    const { patient } = this.bloc.currentState;
    // The patient can still be missing while loading, or when neither the device nor the service
    // had the details.
    if (!patient) return void Toast.show("未找找到患者信息", { warning: true });
    // The patient's page is imported only on this tap, so its code doesn't load with the chat.
    await openLate(
      () => import("@/outpatient/patient-edit/open-patient"),
      ({ openPatient }) => openPatient(patient, { patientSwitchable: false }),
    );
  }

  /**
   * Closes the tool panel first, then runs the tool. The result is of no use to the caller, which
   * drops it, so errors have to be dealt with here or further down.
   */
  private async onClickItem(id: ToolBoxItemId): Promise<unknown> {
    const { patient } = this.bloc.currentState;
    // The ref is set by now, as the tools are drawn inside the conversation view itself.
    const chat = this.chatView.current!;
    void chat.hideExpandPanel();
    switch (id) {
      case ToolBoxItemId.image:
        // Sending an image can fail outside the chat's own handling, so the failure is caught here
        // and shown as a toast.
        return chat.requestSendImage().catch((error) => Toast.show(errorSummary(error), { warning: true }));
      case ToolBoxItemId.quickReplay: {
        const text = await QuickReplayBottomSheet.show(CommonReplyMsgType.patientConsultation);
        // Closing the sheet without a choice gives no text, and nothing is sent.
        return text && chat.requestSendText(text);
      }
      case ToolBoxItemId.call:
        // Without a mobile number, or before the patient is loaded, there is only a warning.
        return patient?.mobile ? callPatient(patient) : Toast.show("患者未留手机号", { warning: true });
      case ToolBoxItemId.quickReq:
        // Without an argument this accepts the open request if there is one, and starts a new
        // registration otherwise.
        return this.bloc.requestQuicklyReg();
      case ToolBoxItemId.kanban:
        return KIVNavigator.navigateToPage(`${URLProtocols.REGISTRATION_TAB}?kanban=1`);
    }
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { patient, regNearestCreatedDetail: request } = bloc.currentState;
    // Without a clinic this is undefined, which counts as no permission.
    const mayRegister = userCenter.clinic?.can([ModuleIds.MODULE_ID_NONE, ModuleIds.MODULE_ID_REGISTER]);
    const tools = mayRegister ? [...chatTools, ...frontDeskTools] : chatTools;
    // Patient and conversation are drawn independently, so stored details can show before the
    // conversation is found. The panel needs both the permission and a request. Refusing uses the
    // sheet id of the request that was drawn, while accepting takes the one in the bloc's state at
    // the time of the tap.
    return (
      <View style={{ flex: 1, overflow: "hidden" }}>
        {patient && <PatientInfoWithTags patient={patient} />}
        {bloc.conversationChatViewBloc && (
          <ConversationChatView
            ref={this.chatView}
            bloc={bloc.conversationChatViewBloc}
            absolutPanelBuilder={() =>
              mayRegister &&
              request && (
                <RegNearestCreatedPanel
                  detail={request}
                  handleCancelReg={() => void bloc.requestCancelReg(request.registrationSheetId!)}
                  handleQuicklyReg={() => void bloc.requestQuicklyReg()}
                />
              )
            }
            expandPanelBuilder={() => <ChatToolBox tools={tools} onClickItem={(id) => void this.onClickItem(id)} />}
            onRevokeMessage={(message) => bloc.requestRevokeMessage(message)}
          />
        )}
      </View>
    );
  }
}
