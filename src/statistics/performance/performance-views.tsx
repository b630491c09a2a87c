/*
 * Draws four performance reports as cards: takings, dispensing, treatments and a doctor's visits.
 * The views hold no state: whatever they show comes from the report or row given as props, and
 * they turn it into figures for a summary grid and parts or rows for the lists below. Three of
 * them put their cards into one common scroll view. The treatment view keeps its summary in place
 * and scrolls its two lists in separate tabs. Permission to see income is applied here by leaving
 * figures out, not by showing them as zero.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { subtract } from "@/data/goods/quantities";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { counted, dispensingFigures, type Figure, treatmentFigures } from "../data/figures";
import { sumOf } from "../data/shares";
import type { DispensingPersonnelRow } from "../data/work-records";
import { PercentList } from "../views/percent-list";
import { FigureGrid } from "../views/performance-stat-item";
import { StatCard } from "../views/stat-card";
import { billedGoodsRows, goodsRow, TextRows } from "../views/text-rows";
import type { ChargeReport, DoctorReport, TreatmentReport } from "./performance-blocs";

const Summary = ({ figures }: { figures: Figure[] }) => (
  <StatCard title="汇总">
    <FigureGrid figures={figures} />
  </StatCard>
);

/**
 * The gap belongs to the scroll view's content, so a card that is left out, such as the summary of
 * a barred report, leaves no empty space behind.
 */
const Cards = ({ children }: { children: ReactNode }) => (
  <KivScrollView
    style={KIVStyles.flex1}
    contentContainerStyle={{ padding: Sizes.dp8, gap: Sizes.dp8 }}
    showsVerticalScrollIndicator={false}
  >
    {children}
  </KivScrollView>
);

/**
 * A barred report brings neither takings nor details. The default for takings lets its fields be
 * read all the same, and the text for the payment list then speaks of the missing permission
 * instead of missing data.
 */
export const PerformanceStatChargeView = ({ statSummaryDetail, takings = {}, isBarred }: ChargeReport): ReactNode => (
  <Cards>
    {!isBarred && (
      <Summary
        figures={[
          { title: "实收金额", count: takings.amount },
          { title: "收费金额", count: takings.chargeAmount },
          { title: "退费金额", count: takings.refundAmount },
          counted("收费人数", statSummaryDetail?.patientCount),
          counted("收费笔数", takings.chargeCount),
          counted("退费笔数", takings.refundCount),
        ]}
      />
    )}
    <StatCard title="支付方式">
      <PercentList parts={statSummaryDetail?.payModes} tips={isBarred ? "暂无权限" : "暂无收费数据"} />
    </StatCard>
  </Cards>
);

/**
 * The row itself is the props object. A kind with typeNumber 3 and no dispensingNumber reads "3种"
 * and "0单"; without kinds the rows are undefined.
 */
export const PerformanceStatDispensingView = (row: DispensingPersonnelRow): ReactNode => (
  <Cards>
    <Summary figures={dispensingFigures(row)} />
    <StatCard title="发药明细">
      <TextRows
        tips="暂无发药数据"
        rows={row.kinds?.map(({ name, typeNumber = 0, dispensingNumber = 0 }) => ({
          title: name,
          content1: `${typeNumber}种`,
          tailContent: `${dispensingNumber}单`,
        }))}
      />
    </StatCard>
  </Cards>
);

export function PerformanceStatTreatmentView({ executeSummary, statSummaryDetail }: TreatmentReport): ReactNode {
  const executed = executeSummary?.data?.map((row) =>
    goodsRow(row.productName, row.countExecute, "次", row.receivedFee),
  );
  const billed = billedGoodsRows(statSummaryDetail?.data);
  // Both tabs spread the same props, so their lists keep equal padding and fill the tab.
  const list = { style: KIVStyles.flex1, contentContainerStyle: { paddingHorizontal: Sizes.dp12 } };
  return (
    <View style={{ flex: 1, padding: Sizes.dp8, gap: Sizes.dp8 }}>
      <Summary figures={treatmentFigures(executeSummary?.summary)} />
      <View style={{ flex: 1, borderRadius: Sizes.dp6, overflow: "hidden", backgroundColor: Colors.white }}>
        <Tabs>
          <Tab title="执行业绩">
            <KivScrollView {...list}>
              <TextRows rows={executed} tips="暂无执行数据" />
            </KivScrollView>
          </Tab>
          <Tab title="开单业绩">
            <KivScrollView {...list}>
              <TextRows rows={billed} tips="暂无开单数据" />
            </KivScrollView>
          </Tab>
        </Tabs>
      </View>
    </View>
  );
}

/**
 * Treatment income is the sum of the fee types less the registration fee: fee types of 30 and 70
 * with a registration fee of 20 give 80. So feeTypes has to include the registration fee, or it
 * would be taken off wrongly.
 */
export function PerformanceStatDoctorView({
  visits,
  prescriptionCount,
  registrationFee,
  feeTypes,
  dataPermission,
}: DoctorReport): ReactNode {
  // Without dataPermission both flags are undefined, and both incomes are shown.
  const { doctorNotAllowedOutpatientFee, doctorNotAllowedRegistrationFee } = dataPermission ?? {};
  return (
    <Cards>
      <Summary
        figures={[
          counted("接诊人次", visits?.patientCompleteCount),
          counted("初诊", visits?.firstVisitPatientCount),
          counted("复诊", visits?.returnVisitPatientCount),
          counted("处方数", prescriptionCount),
          ...(doctorNotAllowedOutpatientFee
            ? []
            : [{ title: "诊疗收入", count: subtract(sumOf(feeTypes), registrationFee) }]),
          ...(doctorNotAllowedRegistrationFee ? [] : [{ title: "挂号收入", count: registrationFee }]),
        ]}
      />
      <StatCard title="费用类型">
        <PercentList parts={feeTypes} tips={doctorNotAllowedOutpatientFee ? "暂无权限" : "暂无数据"} />
      </StatCard>
    </Cards>
  );
}
