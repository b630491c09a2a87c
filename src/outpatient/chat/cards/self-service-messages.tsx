/*
 * Draws the cards that answer a patient automatically: choices to make, the price of a project, a
 * doctor's times, and lists of visits and bookings. The two cards with choices have fixed wording;
 * the others read the message body and fall back to an empty object without one. The two lists
 * share one layout for their entries and say so in a sentence when there is nothing to list. None
 * of the cards passes a click handler to the frame or the buttons.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { DoctorTimeStatus } from "@/outpatient/data/online/im-codes";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { TextStyles } from "@/theme/text-styles";
import { ChatMessage } from "../data/chat-message";
import {
  type IMMsgDoctorTimeBody,
  IMMsgRecentReportBody,
  type IMMsgRegProjectBody,
  type IMMsgRegRecordBody,
  reserveTimeText,
} from "../data/im-msg-bodies";
import { BaseRichMessageView, ButtonGroup, DetailItemView, MessageText } from "./card-views";

// Automatic answers of the service to a patient. The staff sees the same cards, but only the patient can use their
// buttons and links.

const PatientChoices = ({ title, choices }: { title: string; choices: string[] }): ReactNode => (
  <BaseRichMessageView title={title}>
    <ButtonGroup>
      {choices.map((text) => (
        <ToolBarButtonStyle1 key={text} text={text} />
      ))}
    </ButtonGroup>
  </BaseRichMessageView>
);

/**
 * `facts` takes values of any type so that callers can write conditions in the list. Whatever is
 * falsy is dropped before joining, which avoids doubled commas: "A", undefined and "B" become
 * "A，B".
 */
const Entry = ({ text, facts }: { text: string | undefined; facts: unknown[] }): ReactNode => (
  <View>
    <MessageText text={text} />
    <KivText style={TextStyles.t12NT3}>{facts.filter(Boolean).join("，")}</KivText>
  </View>
);

/**
 * Uses nothing from the body, so it looks the same for every message of its type.
 */
export class RegMessage extends ChatMessage {
  override render(): ReactNode {
    return <PatientChoices title="请问您是想预约医生还是咨询项目？" choices={["预约医生", "咨询项目"]} />;
  }
}

export class RegDoctorMessage extends ChatMessage {
  override render(): ReactNode {
    return <PatientChoices title="请问您想预约哪个医生" choices={["选择医生"]} />;
  }
}

export class RegProjectMessage extends ChatMessage {
  override render(): ReactNode {
    // Each row drops out on its own if its value is missing. A price of 0 is still formatted,
    // since only undefined counts as no price.
    const { title, price }: IMMsgRegProjectBody = this.obj?.body ?? {};
    return (
      <BaseRichMessageView title="我想咨询服务项目">
        <DetailItemView label="项目" value={title} />
        <DetailItemView label="价格" value={price === undefined ? undefined : KIVUtils.formatAmount(price)} />
      </BaseRichMessageView>
    );
  }
}

/**
 * A `Record` over the whole enum, so that a new status without its wording here fails to compile.
 */
const doctorTimeNames: Record<DoctorTimeStatus, string> = {
  [DoctorTimeStatus.youhao]: "有号",
  [DoctorTimeStatus.yueman]: "约满",
  [DoctorTimeStatus.wuhao]: "无号",
  [DoctorTimeStatus.weifanghao]: "未放号",
  [DoctorTimeStatus.wanzhen]: "完诊",
  [DoctorTimeStatus.weipaiban]: "未排班",
};

export class DoctorTimeMessage extends ChatMessage {
  override render(): ReactNode {
    // Without `rows` only the title is drawn. One date may come up several times, for instance in
    // the morning and in the afternoon, so the key joins the date and `timeOfDay`. Missing parts
    // of the text are dropped before joining, so they leave no double spaces. Only `youhao` is
    // coloured; the other statuses keep the grey style.
    const { title, rows }: IMMsgDoctorTimeBody = this.obj?.body ?? {};
    return (
      <BaseRichMessageView title={title}>
        {rows?.map(({ date, timeOfDay, status }) => (
          <View key={`${date}${timeOfDay}`} style={KIVStyles.rowAlignCenterSpaceBetween}>
            <MessageText text={[date, TimeUtils.getDayOfWeek(date, "周"), timeOfDay].filter(Boolean).join(" ")} />
            <KivText style={[TextStyles.t14NT3, status === DoctorTimeStatus.youhao && { color: Colors.G2 }]}>
              {doctorTimeNames[status!]}
            </KivText>
          </View>
        ))}
      </BaseRichMessageView>
    );
  }
}

/** The patient's latest visits. */
export class TreatmentMessage extends ChatMessage {
  override render(): ReactNode {
    // The other cards just give the raw body a type; this one has it turned into an object of the
    // class first, and the rows with their dates are read from that object.
    const { title, rows } = JsonMapper.deserialize(IMMsgRecentReportBody, (this.obj?.body ?? {}) as object);
    // A missing list and an empty one are treated alike: the card then has neither title nor link.
    if (!rows?.length)
      return (
        <BaseRichMessageView>
          <MessageText text="没有查询到您的就诊报告" />
        </BaseRichMessageView>
      );
    // The diagnosis is the main line of an entry. Without one that line is left out, and the date,
    // doctor and clinic stand alone.
    return (
      <BaseRichMessageView title={title} link="查看所有就诊报告">
        {rows.map(({ patientOrderId, diagnosis, date, doctorName, clinicName }) => (
          <Entry key={patientOrderId} text={diagnosis} facts={[TimeUtils.formatDate(date), doctorName, clinicName]} />
        ))}
      </BaseRichMessageView>
    );
  }
}

export class RegRecordMessage extends ChatMessage {
  override render(): ReactNode {
    const { title, rows }: IMMsgRegRecordBody = this.obj?.body ?? {};
    // Unlike the card of visits, the empty one keeps its link here, because its text suggests
    // booking now.
    if (!rows?.length)
      return (
        <BaseRichMessageView link="我要预约">
          <MessageText text="没有查询到您的预约记录，可以现在去预约" />
        </BaseRichMessageView>
      );
    // The number in the queue is left out if `hideNoForPatient` is set: the condition then gives
    // false, which `Entry` filters out. Doctor "A" with no department, a hidden number and clinic
    // "B" reads "A，B". The staff sees the same shortened line, as the card doesn't tell its
    // viewers apart.
    return (
      <BaseRichMessageView title={title} link="我要预约">
        {rows.map((row) => (
          <Entry
            key={row.registrationSheetId}
            text={reserveTimeText(row)}
            facts={[row.doctorName, row.departmentName, !row.hideNoForPatient && row.orderNoStr, row.clinicName]}
          />
        ))}
      </BaseRichMessageView>
    );
  }
}
