/*
 * Draws the head of the consultation chat: the patient's card, a line about the time and, if there
 * is a questionnaire, a link to it. The sheet comes in as a prop, while the end of the
 * consultation, the clock difference and the clinic's rule come from the page's bloc through the
 * context. The time left isn't stored anywhere; it is worked out again on each render, and a timer
 * asks for one every second.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { interval } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import type { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { QuestionStatus } from "@/outpatient/data/online/im-codes";
import { OutpatientConsultationStatus } from "@/outpatient/data/outpatient-codes";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PatientCardContent } from "@/views/patient/patient-card";
import { durationText, minuteMs } from "../data/duration-text";
import { serviceTimeLeft } from "./consultation-times";
import { OutpatientChatPageBloc } from "./outpatient-chat-page-bloc";

const questionTexts: Record<QuestionStatus, string> = {
  [QuestionStatus.sent]: "问诊单未填",
  [QuestionStatus.filled]: "问诊单已填",
};

/** The patient, the remaining time and what the patient told before the consultation. */
export class OutpatientChatHeaderView extends BaseComponent<{ data: OutpatientInvoiceDetail }> {
  /**
   * Makes this.context the one that the bloc getter reads, so the header has to be drawn inside
   * the chat page's provider.
   */
  static override contextType = OutpatientChatPageBloc.Context;

  override componentDidMount(): void {
    super.componentDidMount();
    // The countdown depends on Date.now(), which changes without any change of state. The
    // subscription is handed to the component's disposables so that it ends with the component.
    this.addDisposable(interval(1000).subscribe(() => this.requestRender()));
  }

  private get bloc(): OutpatientChatPageBloc {
    return OutpatientChatPageBloc.fromContext(this.context);
  }

  override render(): ReactNode {
    const { patient, consultationSheet } = this.props.data;
    const questionSheet = consultationSheet?.questionSheet;
    const hasFillQA = questionSheet?.status === QuestionStatus.filled;
    return (
      <View style={{ ...KIVStyles.bottomLine, paddingLeft: Sizes.listHorizontalMargin, backgroundColor: Colors.white }}>
        <View style={{ ...KIVStyles.bottomLine, paddingRight: Sizes.dp4, paddingBottom: Sizes.dp4 }}>
          <PatientCardContent patient={patient} type={HistoryPermissionModuleType.outpatient} />
        </View>
        <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44 }}>
          {this.renderTime()}
          {questionSheet && (
            <KivView
              style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp2, height: Sizes.dp44, paddingHorizontal: Sizes.dp12 }}
              onClick={() => this.bloc.requestViewQuestionForm(hasFillQA)}
            >
              <KivText style={TextStyles.t14NM}>{questionTexts[questionSheet.status!] ?? "问诊单"}</KivText>
              <RightArrowView />
            </KivView>
          )}
        </View>
      </View>
    );
  }

  /**
   * The end of the consultation is tested first, because one that was finished or refunded early
   * may still have time left.
   */
  private renderTime(): ReactNode {
    const { data } = this.props;
    const { status, promotionServiceTime: given } = data.consultationSheet ?? {};
    const { isFinished, clockLead, treatRule } = this.bloc.currentState;
    // The lead moves the device's time to the service's: on a device that is two minutes slow it
    // is 120000, and the countdown isn't two minutes too long.
    const left = serviceTimeLeft(data, treatRule?.serviceTime, Date.now() + clockLead);
    const line = (text: string, style = TextStyles.t14NT2) => (
      <KivText style={[style, KIVStyles.flex1]} numberOfLines={1}>
        {text}
      </KivText>
    );
    if (isFinished) return line(status === OutpatientConsultationStatus.refunded ? "咨询已退费" : "咨询已结束");
    // Without a rule, its hours or a creation time there is nothing to count down.
    if (left === undefined) return line("咨询中");
    if (left === 0) return line("服务时间已到", TextStyles.t14MY2);
    // The time left already includes the gift, so this just names it: 30 given minutes add
    // ，含赠送30分钟, and 0 adds nothing.
    const gift = given ? `，含赠送${durationText(given * minuteMs)}` : "";
    return line(`剩余${TimeUtils.formatDuration(left, false, false, false, true)}${gift}`);
  }
}
