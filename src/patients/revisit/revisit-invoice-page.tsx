/*
 * Draws a follow-up and turns taps into requests to its bloc. The page creates the bloc, and what
 * it draws about the follow-up comes from `currentState`. `canEdit` shapes the lower half: while
 * the follow-up is waiting, the rows of the record can be tapped and a tool bar offers stopping
 * and finishing. Afterwards the same rows are drawn without handlers and the bar is gone. The plan
 * in the upper card can't be edited in either case.
 */
import { type HostNode, View } from "@host";
import { type ReactNode, useRef } from "react";
import { AppBarLink } from "@/base-ui/buttons/app-bar-button";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { OverlayTips } from "@/base-ui/toast/overlay-tips";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { TitleWithState } from "@/base-ui/views/app-bar";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { RevisitEnum } from "@/data/revisit/revisit-codes";
import type { RevisitRecordDetail } from "@/data/revisit/revisit-records";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { KivPatientCardInfoView } from "@/views/patient/patient-card";
import { patientStatusColor } from "@/views/patient/patient-status";
import { SheetRow } from "@/views/sheet-row";
import { PatientTracePage } from "../history/patient-trace-page";
import { RevisitInvoicePageBloc } from "./revisit-invoice-page-bloc";
import { markOf } from "./revisit-status-mark";

/**
 * Typed as a full `Record`, so a new `RevisitEnum` member doesn't compile until it gets a name
 * here.
 */
const kindNames: Record<RevisitEnum, string> = {
  [RevisitEnum.AFTER_OUTPATIENT]: "诊后随访",
  [RevisitEnum.CHRONIC_RECOVERY]: "慢病康复",
  [RevisitEnum.HOSPITAL_DISCHARGE]: "出院随访",
};

/** The page of a follow-up. */
export class RevisitInvoicePage extends BaseSheetPage<RevisitInvoicePageBloc, { id: string }> {
  constructor(props: { id: string }) {
    super(props);
    // The bloc starts loading in its own constructor, so the request is under way before the page
    // is first drawn.
    this.bloc = new RevisitInvoicePageBloc(props.id);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  protected override isNamedBy(url: string): boolean {
    // The id is passed along with the address of the sheet, because several follow-ups share that
    // address and only the id tells them apart.
    return UrlUtils.names(url, URLProtocols.REVISIT_SHEET, [this.props.id]);
  }

  override getAppBarTitle(): string {
    return "随访单";
  }
  override getAPPBarCustomTitle(): ReactNode {
    const { detailData } = this.bloc.currentState;
    // Until the record has loaded, the empty list leaves both values undefined, and the title is
    // drawn without a pill.
    const [text, style] = detailData ? markOf(detailData) : [];
    return (
      <TitleWithState title={this.getAppBarTitle()}>
        {text && <StatusPill text={text} color={patientStatusColor(style)} />}
      </TitleWithState>
    );
  }

  override getRightAppBarIcons(): ReactNode[] {
    const patient = this.bloc.currentState.detailData?.patient;
    // The patient is missing while the record loads and may be absent from it. The link is left
    // out then, because it needs the patient to open the history.
    if (!patient) return [];
    return [<AppBarLink key="patient" text="患者详情" onClick={() => void PatientTracePage.show(patient)} />];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { detailData, origin, canEdit, canWXTalk } = bloc.currentState;
    // Covers the time before the record arrives and a first load that failed. Everything below can
    // rely on the record.
    if (!detailData) return null;
    const { patient, type, target, scheduleTime, executorName, createdByName } = detailData;
    // `type` is compared with undefined, because a plain truth test would also drop an enum value
    // of 0. The origin's row appears later than the rest, since the bloc loads it after the
    // record. The tool bar stands outside the scroll view, so it stays in place while the content
    // moves.
    return (
      <>
        <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          <KivPatientCardInfoView
            patient={patient}
            onChat={canWXTalk ? () => void bloc.requestTalkWithWX() : undefined}
          />
          <SheetCard title="随访目标">
            <KivText style={[TextStyles.t16NT1, { paddingVertical: Sizes.dp10 }]}>{target}</KivText>
            {type !== undefined && <SheetRow title="随访类型" content={kindNames[type]} />}
            {origin && <SheetRow title={origin.title} content={origin.content} onClick={() => void origin.open()} />}
            <SheetRow title="计划时间" content={TimeUtils.formatDate(scheduleTime)} />
            <SheetRow title="随访人" content={executorName} />
            <SheetRow title="创建人" content={createdByName} />
          </SheetCard>
          {this.renderRecord(detailData, canEdit)}
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {canEdit && (
          <ToolBar>
            <ToolBarButtonStyle2
              text="终止"
              danger
              style={{ width: Sizes.dp78 }}
              onClick={() => void bloc.requestStopRevisit()}
            />
            <ToolBarButtonStyle1 text="完成" onClick={() => void bloc.requestFinishRevisit()} />
          </ToolBar>
        )}
      </>
    );
  }

  /**
   * Draws what was done at the follow-up. The attachments are left out only if there are none and
   * none can be added; while editing, the row stays even when empty, because it is where pictures
   * are uploaded. Their list is passed on whole and in order, since `onDelete` reports a place
   * that the bloc applies to the same list.
   */
  private renderRecord(detailData: RevisitRecordDetail, canEdit: boolean): ReactNode {
    const { bloc } = this;
    // The defaults let a record without attachments or notified members pass through `length` and
    // `map` below.
    const { getRevisitModeDisplay, executeTime, result, attachments = [], notifyEmployeeList = [] } = detailData;
    // Builds the rows that differ only in their texts and their request. The time row, for
    // instance, gets the hint 今天 while it can be edited and 无 afterwards, and without a handler it
    // no longer reacts to taps.
    const row = (title: string, content: string | undefined, hint: string, edit: () => Promise<void>) => (
      <SheetRow
        title={title}
        content={content}
        hint={canEdit ? hint : "无"}
        onClick={canEdit ? () => void edit() : undefined}
      />
    );
    // Members A and B give “A、B”. No members give an empty string, which is falsy and so selects
    // the other text style and the placeholder below.
    const names = notifyEmployeeList.map(({ name }) => name).join("、");
    return (
      <SheetCard title="随访内容">
        {row("随访方式", getRevisitModeDisplay, "请选择", () => bloc.requestModifyRevisitMode())}
        {row("随访时间", TimeUtils.formatDate(executeTime), "今天", () => bloc.requestModifyRevisitTime())}
        {row("随访结果", result, "请输入", () => bloc.requestModifyRevisitResult())}
        {(canEdit || attachments.length > 0) && (
          <SheetRow title="附件">
            <ImageUpdateView
              imageList={attachments}
              ableUpdate={canEdit}
              contentStyle={canEdit ? { flexGrow: 1, justifyContent: "flex-end" } : undefined}
              onUpdate={() => void bloc.requestUpdateImage()}
              onDelete={(index) => void bloc.requestDeleteImage(index)}
            />
          </SheetRow>
        )}
        <SheetRow title="通知成员" onClick={canEdit ? () => void bloc.requestModifyEmployees() : undefined}>
          <View style={KIVStyles.rowAlignCenter}>
            <KivText style={[names ? TextStyles.t16NT1 : TextStyles.t16NT4, { flex: 1 }]}>
              {names || (canEdit ? "请选择" : "无")}
            </KivText>
            <NotifyTip />
          </View>
        </SheetRow>
      </SheetCard>
    );
  }
}

/** Tells where the notified employees find the follow-up. */
function NotifyTip(): ReactNode {
  // Points at the icon itself and not at the larger tap area around it, so that the tip is placed
  // by what the user sees.
  const icon = useRef<HostNode>(null);
  const showTip = async () => {
    const look = { backgroundColor: Colors.black, hideBorder: true, textStyle: TextStyles.t14NW };
    const tip = "成员可从“随访-通知我的”中查看通知给自己的随访单";
    // Measured at each tap, because the row scrolls with the page and an earlier position could be
    // out of date.
    await OverlayTips.show(tip, await UiUtils.measureInWindow(icon.current), look);
  };
  // The tap area is 44 high around an icon of 16. The negative margins take 10 off above and
  // below, so it claims only 44 − 20 = 24 of the row's height and doesn't stretch it.
  return (
    <KivView
      airTestKey="通知说明"
      style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44, marginVertical: -Sizes.dp10 }}
      onClick={() => void showTip()}
    >
      <View ref={icon}>
        <IconFontView name="information" size={Sizes.dp16} color={Colors.T3} />
      </View>
    </KivView>
  );
}
