/*
 * Shows the summary's sections as tabs and lets the shown one be shared. Which sections there are
 * depends on the date and the user's permissions, and whether the clinic or hospital variant is
 * used depends on the current clinic. Each section loads and draws itself from the page's props.
 * The page only keeps references to the mounted sections and the index of the current tab, which
 * it needs when the share button is pressed.
 */
import type { ComponentClass, ReactNode } from "react";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { BasePage } from "@/base-ui/pages/base-page";
import { Colors } from "@/theme/colors";
import { userCenter } from "@/user-center/user-center";
import { StatisticsUtils } from "../filter/statistics-utils";
import { StatisticsShareButton } from "../share/statistics-share-button";
import { StatOperationHospitalView, StatOperationView } from "./stat-operation-view";
import { StatOperationalSituationView, StatOperationSituationHospitalView } from "./stat-operational-situation-view";
import { StatPerformanceRevenueHospitalView, StatPerformanceRevenueView } from "./stat-performance-revenue-view";
import type { SummarySection, SummarySectionProps } from "./summary-section";

/**
 * Both variants take the same props, so the page can pick one while rendering.
 */
interface Report {
  title: string;
  clinic: ComponentClass<SummarySectionProps>;
  hospital: ComponentClass<SummarySectionProps>;
}

const business: Report[] = [
  { title: "营收概况", clinic: StatOperationView, hospital: StatOperationHospitalView },
  { title: "运营概况", clinic: StatOperationalSituationView, hospital: StatOperationSituationHospitalView },
];
/**
 * Kept apart from the other reports because not everyone gets to see it.
 */
const performance: Report = {
  title: "业绩收入",
  clinic: StatPerformanceRevenueView,
  hospital: StatPerformanceRevenueHospitalView,
};

/** The summary of a clinic, chain or hospital: income, patients and staff. */
export class StatManagerClinicSummaryPage extends BasePage<SummarySectionProps> {
  /**
   * Has the same indexes as sections. An entry is missing or null while its tab's content isn't
   * mounted.
   */
  private readonly views: (SummarySection<unknown> | null)[] = [];
  /**
   * Read only when sharing, so a change needs no new render.
   */
  private shown = 0;
  /**
   * With a `date`, the section for performance is always shown: the report may be shared with the employee, and only
   * the service knows that.
   */
  private readonly sections =
    this.props.date || StatisticsUtils.containBillAchievement() ? [...business, performance] : business;

  override getAppBarTitle(): string {
    return "门店概况";
  }
  override getAppBarBottomLine(): boolean {
    return false;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }
  override getRightAppBarIcons(): ReactNode[] {
    // employees with whom a report was shared can't share it further
    const mayShare = !this.props.date || userCenter.clinic?.isManagerModule;
    return mayShare ? [<StatisticsShareButton key="share" onShareWx={() => this.handleWxShare()} />] : [];
  }

  private handleWxShare(): void {
    // Does nothing if the shown section isn't mounted. The title comes from the same index, so it
    // fits the shared view.
    void this.views[this.shown]?.share(this.sections[this.shown]!.title);
  }

  override renderContent(): ReactNode {
    return (
      <Tabs
        tabsStyle={{ justifyContent: "space-between" }}
        onChange={(position) => {
          this.shown = position;
        }}
      >
        {this.sections.map(({ title, clinic, hospital }, index) => {
          const Section = userCenter.clinic?.isNormalHospital ? hospital : clinic;
          // React calls this with the instance on mounting and with null on unmounting. As the
          // function is new in each render, it is also called with null and then the instance
          // again on an update.
          const keep = (view: unknown) => {
            this.views[index] = view as SummarySection<unknown> | null;
          };
          return (
            <Tab key={title} title={title}>
              <Section ref={keep} {...this.props} />
            </Tab>
          );
        })}
      </Tabs>
    );
  }
}
