/*
 * Draws the chat cards for an appointment that is asked for, confirmed or cancelled. All three use
 * one frame, which lists the facts and marks the answer beside the title. The request takes its
 * answer from the message body, while the other two have it fixed by their class. Only the request
 * has buttons, and their handlers leave the card's own data alone, so its look changes only with
 * the message.
 */
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { StatusPill } from "@/base-ui/views/status-mark";
import { AppointmentRequestsAgent } from "@/registration/data/appointment-requests-agent";
import { openRequest } from "@/registration/data/open-request";
import { PatientRegAuditStatus } from "@/registration/data/registration-codes";
import { Colors } from "@/theme/colors";
import { ChatMessage } from "../data/chat-message";
import { type IMMsgRegCardRequestBody, reserveTimeText } from "../data/im-msg-bodies";
import { BaseRichMessageView, ButtonGroup, DetailItemView } from "./card-views";

const { processed, refuse } = PatientRegAuditStatus;

interface AppointmentCardProps {
  title: string;
  data: IMMsgRegCardRequestBody;
  /**
   * `processed` gives the coloured pill and `refuse` the plain one; with any other value,
   * undefined included, there is no pill.
   */
  answer: PatientRegAuditStatus | undefined;
  children?: ReactNode;
}

const AppointmentCard = ({ title, data, answer, children }: AppointmentCardProps): ReactNode => (
  <BaseRichMessageView
    title={title}
    status={
      answer === processed ? (
        <StatusPill text="预约成功" color={Colors.mainColor} />
      ) : (
        answer === refuse && <StatusPill text="预约取消" />
      )
    }
  >
    <DetailItemView label="就诊人" value={data.patientName} />
    <DetailItemView label="时间" value={reserveTimeText(data)} />
    <DetailItemView label="医生" value={data.doctorName} />
    <DetailItemView label="项目" value={data.formItemProducts} />
    <DetailItemView label="门店" value={data.clinicName} />
    {children}
  </BaseRichMessageView>
);

/** The appointment that a patient asks for. The service sends the message again once somebody has answered. */
export class RegCardRequestMessage extends ChatMessage {
  private get data(): IMMsgRegCardRequestBody {
    // Without a body the card is still drawn, and its rows drop out for lack of values.
    return this.obj?.body ?? {};
  }

  private async handleCancelReg(): Promise<void> {
    // Closing the question in any way but the positive button leaves the request untouched.
    if ((await showQueryDialog("提示", "拒绝后将取消本次预约,是否确定?")) !== DialogIndex.positive) return;
    try {
      const id = this.data.registrationSheetId ?? "";
      await AppointmentRequestsAgent.putRegistrationPatientManageAudit(id, { auditStatus: refuse });
    } catch (error) {
      // The click handler drops the promise, so a failed request has to be reported here or nobody
      // would hear of it.
      await showConfirmDialog("提示", errorSummary(error));
    }
  }

  override render(): ReactNode {
    const { data } = this;
    const answer = data.applyAuditStatus;
    // There are three cases: `processed` has no buttons at all, `refuse` keeps both but without
    // handlers, and any other answer leaves both usable.
    const isOpen = answer !== refuse;
    // `ToolBarButtonStyle2` has no disabled look
    const RefuseButton = isOpen ? ToolBarButtonStyle2 : ToolBarButtonStyle1;
    return (
      <AppointmentCard title="已提交预约申请" data={data} answer={answer}>
        {answer !== processed && (
          <ButtonGroup>
            <RefuseButton text="拒绝" onClick={isOpen ? () => void this.handleCancelReg() : undefined} />
            <ToolBarButtonStyle1 text="去预约" onClick={isOpen ? () => void openRequest(data) : undefined} />
          </ButtonGroup>
        )}
      </AppointmentCard>
    );
  }
}

/**
 * The answer comes from the kind of message, so `applyAuditStatus` in the body isn't looked at.
 */
export class RegCardSuccessMessage extends ChatMessage {
  override render(): ReactNode {
    return <AppointmentCard title="预约详情" data={this.obj?.body ?? {}} answer={processed} />;
  }
}

export class RegCardCancelMessage extends ChatMessage {
  override render(): ReactNode {
    return <AppointmentCard title="预约详情" data={this.obj?.body ?? {}} answer={refuse} />;
  }
}
