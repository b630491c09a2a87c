/*
 * Shows the report of one examination sheet on a page that slides in from the bottom. Mounting
 * starts reloadData, which fetches the report and, for a check, its version, stores both in fields
 * and only then sets the content status to show_data. renderContent reads those fields and puts up
 * the parts that have something in them, or a message when none has.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TransitionType } from "@/base-ui/navigator/route";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { TimeUtils } from "@/common-base-module/time-utils";
import { ReportType } from "@/data/examination/report-type";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ExaminationAttachments, ExaminationInfo } from "../data/examination-report";
import { OutpatientAgent } from "../data/outpatient-agent";
import { InspectionDataView } from "./inspection-data-view";
import { KivTable } from "./kiv-table";
import { headerCellsOf } from "./table-cells";

/**
 * Reports below this version keep their tables hidden even if the service sends some.
 */
const firstVersionWithTables = 2;

export interface ReportOptions {
  examinationSheetId: string;
  type?: ReportType | undefined;
}

/** What an examination or a laboratory test of a visit has shown. */
export class OphthalmicReport extends BaseNetworkPage<ReportOptions> {
  static show(options: ReportOptions): Promise<void> {
    return KIVNavigator.navigateToPage(<OphthalmicReport {...options} />, {
      transitionType: TransitionType.inFromBottom,
    });
  }

  private reportCont: ExaminationInfo | undefined;
  /**
   * 0 stands for no known version and is below the first one with tables.
   */
  private examinationVersion = 0;

  /**
   * Decides the title and whether a version is fetched. A missing type counts as a laboratory
   * test.
   */
  private get isCheck(): boolean {
    return this.props.type === ReportType.check;
  }

  override getAppBarTitle(): string {
    return this.isCheck ? "检查报告" : "检验报告";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.reloadData();
  }

  override reloadData(): void {
    const { loading, error: failed, show_data } = KIVNetworkPageContentStatus;
    this.setContentStatus(loading);
    const { examinationSheetId } = this.props;
    // The two requests run side by side and the page waits for both; if one fails, the whole load
    // counts as failed. For a laboratory test the second entry is plain undefined, which
    // Promise.all passes through.
    Promise.all([
      OutpatientAgent.queryExaminations(examinationSheetId),
      this.isCheck ? OutpatientAgent.fetchExaminationReportVersion(examinationSheetId) : undefined,
    ])
      .toObservable()
      .subscribe({
        next: ([report, version]) => {
          // An empty answer becomes an empty report, so the page says that there is no result yet;
          // left undefined, renderContent would draw nothing.
          this.reportCont = report ?? {};
          this.examinationVersion = version?.examinationVersion ?? 0;
          this.setContentStatus(show_data);
        },
        error: (error) => this.setContentStatus(failed, error),
      })
      .addToDisposableBag(this);
  }

  override renderContent(): ReactNode {
    if (!this.reportCont) return null;
    const {
      name,
      checkerName,
      reportTime,
      findings,
      conclusion,
      items = [],
      imageFiles = [],
      attachments = [],
    } = this.reportCont;
    // The brackets matter: a version too low gives false and missing tables give undefined, and
    // both end as an empty list, whose length can be read below.
    const tables = (this.examinationVersion >= firstVersionWithTables && this.reportCont.tables) || [];
    // The name, time and checker don't count as a result: a report with only these shows the
    // message under its heading.
    const hasResult =
      !!findings || !!conclusion || [items, imageFiles, attachments, tables].some((one) => one.length > 0);
    return (
      <KivScrollView showsVerticalScrollIndicator={false} style={KIVStyles.flex1}>
        <View style={{ padding: Sizes.dp16, gap: Sizes.dp4 }}>
          <KivText style={TextStyles.t18MT1}>{name}</KivText>
          <KivText style={TextStyles.t14NT2}>
            {[TimeUtils.formatDate(reportTime, "yyyy-MM-dd HH:mm"), checkerName].filter(Boolean).join("  ")}
          </KivText>
        </View>
        {!hasResult && <KIVEmptyView tips="报告还没有出来" />}
        {items.length > 0 && <InspectionDataView items={items} />}
        {tables.length > 0 && (
          <View style={KIVStyles.listHorizontalMargin}>
            <KivTable configs={tables} headerCells={headerCellsOf(tables)} />
          </View>
        )}
        <Paragraph title="检查所见" text={findings} />
        <Paragraph title="结论" text={conclusion} />
        <Pictures title="检查影像" files={imageFiles} />
        <Pictures title="附件" files={attachments} />
      </KivScrollView>
    );
  }
}

/**
 * Leaves out the title too when there is no text, so no heading stands alone.
 */
const Paragraph = ({ title, text }: { title: string; text: string | undefined }): ReactNode =>
  text ? (
    <View style={{ ...KIVStyles.bottomLine, ...KIVStyles.listHorizontalMargin, paddingVertical: Sizes.dp12 }}>
      <KivText style={TextStyles.t14MT1}>{title}</KivText>
      <KivText style={[TextStyles.t16NT1, { marginTop: Sizes.dp4 }]}>{text}</KivText>
    </View>
  ) : null;

/**
 * The icon for adding is off: the report is only read here. Without files the whole section is
 * left out.
 */
const Pictures = ({ title, files }: { title: string; files: ExaminationAttachments[] | undefined }): ReactNode =>
  files?.length ? (
    <View
      style={{
        ...KIVStyles.bottomLine,
        ...KIVStyles.listHorizontalMargin,
        paddingVertical: Sizes.dp12,
        gap: Sizes.dp8,
      }}
    >
      <KivText style={TextStyles.t14MT1}>{title}</KivText>
      <ImageUpdateView imageList={files} showAddIcon={false} imageSize={Sizes.dp54} />
    </View>
  ) : null;
