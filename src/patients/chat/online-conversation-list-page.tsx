/*
 * Shows the conversations that the bloc keeps, with a search for patients in the app bar. Tapping
 * a row opens the chat with both the patient's and the conversation's id, so the chat has an id to
 * fall back on.
 */
import type { ReactNode } from "react";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TransitionType } from "@/base-ui/navigator/route";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { messageSummary } from "@/outpatient/chat/data/im-text";
import { Colors } from "@/theme/colors";
import { openPatientChat } from "@/views/patient/open-patient-chat";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { type ConversationRow, OnlineConversationListPageBloc } from "./online-conversation-list-page-bloc";
import { OnlineConversationSearchPage } from "./online-conversation-search-page";

/** The list of the clinic's conversations with patients. */
export class OnlineConversationListPage extends BaseBlocPage<OnlineConversationListPageBloc> {
  override bloc = new OnlineConversationListPageBloc();

  override getAppBarTitle(): string {
    return "患者沟通";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override getRightAppBarIcons(): ReactNode[] {
    const search = () =>
      KIVNavigator.navigateToPage(<OnlineConversationSearchPage />, { transitionType: TransitionType.inFromBottom });
    return [<AppBarIcon key="search" name="Search" label="搜索患者" onClick={() => void search()} />];
  }

  /**
   * The key joins the ids of the conversation and its last message: "c1" and "m5" give "c1m5". A
   * new message therefore gives the row a new key, while a changed unread count alone does not.
   */
  override renderContent(): ReactNode {
    return (
      <PagedListView
        list={this.bloc.currentState.conversations}
        renderRow={renderRow}
        keyOf={({ conversationId, lastImMessage }) => `${conversationId}${lastImMessage?.id}`}
        emptyText="暂无沟通记录"
        showsEnd
      />
    );
  }
}

/**
 * An empty name falls through to the WeChat nickname, because || also skips empty strings. For the
 * same reason 0 unread messages become undefined and show no number, while 3 stays 3.
 */
const renderRow = (row: ConversationRow): ReactNode => (
  <PatientListItemView
    anonymousName={row.patientName || row.patientWxNickName}
    patientHeadImgUrl={row.patientHeadImgUrl}
    redPointText={row.unReadCount || undefined}
    description={row.lastImMessage && messageSummary(row.lastImMessage)}
    time={row.lastImMessage?.created}
    onClick={() => void openPatientChat(row.patientId ?? "", row.conversationId)}
  />
);
