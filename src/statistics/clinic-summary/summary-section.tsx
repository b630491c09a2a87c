/*
 * Lays out one report: filters or a fixed day on top, then a first card, then the cards of the
 * subclass with a caption. Everything shown comes from the bloc's current state. The first card is
 * there from the start, since it carries the loading and error display, while the others wait for
 * a report. Two nested capture views mark what `share` can turn into pictures.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import { Range } from "@/base-ui/utils/collections";
import { CaptureView } from "@/base-ui/views/capture-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import type { EmployeeChoices } from "../filter/stat-filter";
import { dayText, periodText } from "../filter/stat-filter";
import type { ReportBloc, ReportStart } from "../report/report-bloc";
import { ReportFilterBar } from "../report/report-filter-bar";
import { shareReportPicture } from "../share/share-report-picture";
import { StatCard } from "../views/stat-card";

/** With a `date`, a clinic's summary is about that day alone. */
export type SummarySectionProps = ReportStart;

/** A section of the summary, with its own filters and cards. */
export abstract class SummarySection<R, B extends ReportBloc<R> = ReportBloc<R>> extends BaseBlocNetworkView<
  B,
  SummarySectionProps
> {
  /**
   * Encloses all cards and the caption, but neither the filters nor the scroll view.
   */
  private readonly _reportRef = createRef<CaptureView>();
  /**
   * Encloses the first card alone, inside the area of `_reportRef`.
   */
  private readonly _shareIconRef = createRef<CaptureView>();

  /** the title of the first card, which also shows loading and errors */
  protected abstract readonly title: string;
  /**
   * Called whenever there is a report, even while a new one loads or after an error.
   */
  protected abstract renderBaseData(report: R): ReactNode;
  /**
   * Called only with a report and without an error. During a reload the old cards stay, dimmed to
   * 0.4.
   */
  protected abstract renderCards(report: R): ReactNode;

  /**
   * Subclasses whose filter offers employees override this.
   */
  protected get employees(): EmployeeChoices | undefined {
    return undefined;
  }

  /** The clinic and the period. Shared pictures need them, because they don't contain the filters. */
  private get caption(): string {
    const { currentClinic, paramOptions } = this.bloc.currentState;
    // Without an id, the selection isn't a single clinic and the chain's name goes in front: chain
    // "A" and name "B" give "AB". With an id, the clinic's own name is enough.
    const name = currentClinic.id ? currentClinic.name : `${userCenter.clinic?.chainName ?? ""}${currentClinic.name}`;
    return `${name}，${periodText(new Range(paramOptions.beginDate, paramOptions.endDate))}`;
  }

  /**
   * Passes on both captured views, which are null while the section isn't mounted. `isComplete` is
   * true only if nothing is loading and the last load had no error, so the receiver can tell a
   * finished report from a partial one.
   */
  async share(title: string): Promise<void> {
    const { loading, loadError } = this.bloc.currentState;
    const views = { report: this._reportRef.current, icon: this._shareIconRef.current };
    await shareReportPicture({ title, description: this.caption, isComplete: !loading && !loadError, ...views });
  }

  private _renderDateView(date: Date): ReactNode {
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          ...KIVStyles.bottomLine,
          height: Sizes.listItemHeight,
          paddingHorizontal: Sizes.listHorizontalMargin,
          backgroundColor: Colors.white,
        }}
      >
        <KivText style={TextStyles.t16NT1}>{dayText(date)}</KivText>
      </View>
    );
  }

  override renderContent(): ReactNode {
    // A given day replaces the filters only outside hospitals; a hospital gets the filter bar even
    // with a `date`.
    const { date } = this.props;
    // These aren't exclusive: a report can be present while the next one loads, and the layout
    // below treats each combination separately.
    const { report, loading, loadError } = this.bloc.currentState;
    return (
      <>
        {date && !userCenter.clinic?.isNormalHospital ? (
          this._renderDateView(date)
        ) : (
          <ReportFilterBar bloc={this.bloc} employees={this.employees} />
        )}
        <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          <CaptureView
            ref={this._reportRef}
            style={{ padding: Sizes.dp8, gap: Sizes.dp8, backgroundColor: Colors.window_bg }}
          >
            <CaptureView ref={this._shareIconRef}>
              <StatCard
                title={this.title}
                loading={loading}
                error={loadError}
                onRetry={() => this.bloc.requestReload()}
              >
                {report && this.renderBaseData(report)}
              </StatCard>
            </CaptureView>
            {report && !loadError && (
              <View style={{ gap: Sizes.dp8, opacity: loading ? 0.4 : 1 }}>
                {this.renderCards(report)}
                <KivText style={[TextStyles.t12NT3, { textAlign: "center", paddingVertical: Sizes.dp4 }]}>
                  {this.caption}
                </KivText>
              </View>
            )}
          </CaptureView>
        </KivScrollView>
      </>
    );
  }
}
