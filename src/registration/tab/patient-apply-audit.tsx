/*
 * Tells how many booking requests are pending and leads from there to the patient's chat. The
 * button's state holds the requests, which are replaced with each reply. A tap opens them in a
 * bottom sheet, the sheet closes with the tapped request as its result, and `openChatOf` then
 * looks for the matching conversation and opens it, or says that there is none.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { HintBar } from "@/base-ui/views/hint-bar";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import { readWithNews } from "@/bloc/page-news";
import { ImAgent } from "@/outpatient/chat/data/im-agent";
import { IMSceneType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { openPatientChat } from "@/views/patient/open-patient-chat";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import type { RegistrationsPatientApplyAuditItem as Request } from "../data/appointment-requests";
import { AppointmentRequestsAgent } from "../data/appointment-requests-agent";
import { registrationChanges } from "../data/registration-changes";
import { PatientRegAuditStatus } from "../data/registration-codes";

/**
 * Shared by the button's count, the sheet's title and the colour of the pills, so that the three
 * agree.
 */
const isPending = ({ applyAuditStatus }: Request) => applyAuditStatus === PatientRegAuditStatus.pending;

/**
 * Shown while patients are waiting for an answer to their booking requests. A tap lists the chats in which to answer.
 */
export class PatientApplyAuditButton extends BaseComponent<object, { list: Request[] }> {
  /**
   * Keeps the requests of every status that the reply brings; the count leaves out those not
   * pending, while the sheet lists them all.
   */
  override state: { list: Request[] } = { list: [] };

  override componentDidMount(): void {
    super.componentDidMount();
    const read = () => AppointmentRequestsAgent.getRegistrationQueryApplyAudit();
    // Besides registration changes, new chat messages count as news, since the answers are given
    // in the chats. A reply without rows empties the list, which also takes the count back to 0.
    readWithNews(read, registrationChanges, imService.allNewMessageObserver)
      .subscribe((reply) => this.setState({ list: reply?.rows ?? [] }))
      .addToDisposableBag(this);
  }

  private async choose(): Promise<void> {
    // The result is the request that a row passed to `pop`. If the sheet gives none, no chat is
    // opened.
    const request = await showBottomSheet<Request>(<PatientApplyAuditList list={this.state.list} />);
    if (request) await openChatOf(request);
  }

  override render(): ReactNode {
    // Two pending requests among five give "2个待定预约，点击处理"; with none pending the text is empty
    // instead of naming a 0.
    const count = this.state.list.filter(isPending).length;
    return <HintBar text={count ? `${count}个待定预约，点击处理` : ""} onClick={() => void this.choose()} />;
  }
}

async function openChatOf({ id, wxUserPatientId, patientId }: Request): Promise<void> {
  const chats = await loadToOpen(() => ImAgent.getConversationGroupsList(0, 100, IMSceneType.patientConsultation));
  // Without a reply it isn't known whether a chat exists, so this ends before the message that
  // none was found.
  if (!chats) return;
  // A request can carry two patient ids, and a chat matches if it has either. The check of
  // `row.patientId` matters because `[undefined, "7"].includes(undefined)` is true: a chat without
  // a patient would match a request that lacks one of its ids. It also makes `chat.patientId!`
  // hold below.
  const chat = chats.rows?.find((row) => row.patientId && [wxUserPatientId, patientId].includes(row.patientId));
  if (chat) await openPatientChat(chat.patientId!, chat.conversationId, id);
  else void Toast.show("未找到相关咨询单", { warning: true });
}

/**
 * Gets the list as it was at the tap; replies that arrive later change the button's count but not
 * the props of the open sheet.
 */
const PatientApplyAuditList = ({ list }: { list: Request[] }): ReactNode => (
  <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
    {BottomSheetHelper.createTitleBar(`待定预约 ${list.filter(isPending).length}`)}
    <KivScrollView>
      {list.map((request) => (
        <PatientListItemView
          key={request.id}
          anonymousName={request.patientName}
          description={request.wishText}
          time={request.created}
          statusView={
            <StatusPill text={request.applyAuditStatusText} color={isPending(request) ? Colors.Y2 : Colors.T3} />
          }
          onClick={() => KIVNavigator.pop(request)}
        />
      ))}
    </KivScrollView>
    <SafeAreaBottomView />
  </View>
);
