/*
 * Shows the search bars and filter views with filters like those of real lists. Builder functions
 * make the filter groups, and the section keeps the results in state so that a redraw doesn't
 * reset what was chosen. Doctors come from ClinicAgent, on mounting for the registrations bar and
 * on demand for the choice of receivers. The other bars work without a request from this code.
 */
import { View } from "@host";
import { type ReactNode, useEffect, useState } from "react";
import { FilterUtils } from "@/base-ui/widgets/filter/filter-utils";
import { CommonFilterId, type FilterItem, Filters, TimeFilterItem } from "@/base-ui/widgets/filter/filters";
import { InventoryReceiveDepartmentUserPanel } from "@/base-ui/widgets/filter/receive-department-user-panel";
import { StatisticsTimeFilterView } from "@/base-ui/widgets/filter/statistics-time-filter-view";
import { DefaultFilters, TimeFilterGroupConfig } from "@/base-ui/widgets/filter/time-filters";
import { TimeSelectView } from "@/base-ui/widgets/filter/time-select-view";
import { KivSearchBarWithFilter } from "@/base-ui/widgets/search/kiv-search-bar-with-filter";
import { SearchBarWithButton } from "@/base-ui/widgets/search/search-bar-with-button";
import { SearchBarWithDropDownFilter } from "@/base-ui/widgets/search/search-bar-with-drop-down-filter";
import { SearchBarWithFilter } from "@/base-ui/widgets/search/search-bar-with-filter";
import type { ClinicDoctorInfo } from "@/data/employee";
import type { DepartmentUserInfo } from "@/inventory/data/department-user-info";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { Kept, PageGround } from "./sample";

/**
 * Builds the entry that stands for no restriction: selected from the start, and exclusive. Its id
 * can be replaced by spreading the result and setting id after it.
 */
const all = (title: string, defaultTitle?: string) => ({
  id: CommonFilterId.others,
  title,
  defaultTitle,
  isDefault: true,
  select: true,
  exclusive: true,
});

/**
 * Turns the flat list, with one entry for each doctor in a department, into a tree. Entries A/Li,
 * B/Wu, A/Xu give A with Li and Xu, then B with Wu. A doctor with two departments appears under
 * both.
 */
function departmentsOf(doctors: ClinicDoctorInfo[]): DepartmentUserInfo[] {
  const departments = new Map<string | undefined, DepartmentUserInfo & { children: DepartmentUserInfo[] }>();
  for (const { departmentId, departmentName, doctorId, doctorName } of doctors) {
    // The name is taken from the first entry of a department. Entries without a department id
    // share one group, as undefined is a valid key.
    const department = departments.get(departmentId) ?? { departmentId, departmentName, children: [] };
    department.children.push({ employeeId: doctorId, employeeName: doctorName });
    departments.set(departmentId, department);
  }
  return [...departments.values()];
}

/**
 * Ids within a group must differ, so the types start at an offset of 10: "全部类型" has 10 and the
 * five types have 11 to 15. Only the entry for all types is marked exclusive there, as the types
 * can be combined.
 */
const requisitions = () =>
  Filters.createFilters([
    { id: "time", name: "时间", filters: TimeFilterGroupConfig() },
    {
      id: "receiver",
      name: "领用人",
      filters: [
        all("全部领用人"),
        {
          id: CommonFilterId.others + 1,
          title: "指定领用人",
          exclusive: true,
          asyncChange: pickReceivers,
        },
      ],
    },
    {
      id: "type",
      name: "类型",
      subTips: "（可多选）",
      filters: [
        { ...all("全部类型"), id: CommonFilterId.others + 10 },
        ...["中药饮片", "中药颗粒", "西药", "医疗器械", "商品"].map((title, index) => ({
          id: CommonFilterId.others + 11 + index,
          title,
        })),
      ],
    },
  ]);

async function pickReceivers(item: FilterItem): Promise<FilterItem | undefined> {
  const departments = departmentsOf(await ClinicAgent.getClinicAllDoctorsRegfee());
  // The earlier choice is handed over as info, which this function filled the last time.
  const receivers = await InventoryReceiveDepartmentUserPanel.show(departments, item.info);
  // Covers both a closed panel and an empty choice. It returns before the item is touched, so the
  // earlier receivers and title stay.
  if (!receivers?.length) return undefined;
  // Changes the given item itself and returns it, with the chosen names joined as its new title.
  return Object.assign(item, {
    info: receivers,
    title: receivers.map(({ _departmentUserStr }) => _departmentUserStr).join("、"),
  });
}

/**
 * Fills a real TimeFilterItem, not a plain object, so its methods remain. The time is worked out
 * when the item is built and not again later.
 */
const day = (id: CommonFilterId, title: string) =>
  Object.assign(new TimeFilterItem(), { id, title, exclusive: true, time: FilterUtils.filterId2Time(id) });

/**
 * The Map keeps one entry per doctor id, at the place of the first but with the info of the last.
 * The ids start at an offset of 1, because "全部医生" already has the offset 0.
 */
const registrations = (doctors: ClinicDoctorInfo[]) =>
  Filters.createFilters([
    {
      id: "time",
      filters: [
        Object.assign(day(CommonFilterId.timeToday, "今天"), { isDefault: true, select: true }),
        day(CommonFilterId.timeTomorrow, "明天"),
        day(CommonFilterId.timeAfterTomorrow, "后天"),
        day(CommonFilterId.timeWithCalendar, "指定时间"),
      ],
    },
    {
      id: "doctor",
      filters: [
        all("全部医生", "医生"),
        // doctors with two departments are in the list twice
        ...[...new Map(doctors.map((info) => [info.doctorId, info])).values()].map((info, index) => ({
          id: CommonFilterId.others + 1 + index,
          title: info.doctorName,
          exclusive: true,
          info,
        })),
      ],
    },
  ]);

function Registrations(): ReactNode {
  // Starts without doctors, so the bar can be used at once with "全部医生" as the only choice in that
  // group.
  const [filters, setFilters] = useState(() => registrations([]));
  // Runs once after mounting. The answer replaces the whole set of filters, with the defaults
  // selected again; if the request fails, the first set stays.
  useEffect(() => {
    ClinicAgent.getClinicAllDoctorsRegfee()
      .then((doctors) => setFilters(registrations(doctors)))
      .catchIgnore();
  }, []);
  return (
    <Kept value={false}>
      {(isBoard, keep) => (
        <SearchBarWithDropDownFilter
          placeholder="搜索患者"
          filters={filters}
          hasKanbanMode={isBoard}
          onSwitchMode={(value) => keep(!value)}
        />
      )}
    </Kept>
  );
}

export const FiltersSection = (): ReactNode => {
  const [queue] = useState(() => new DefaultFilters("今天"));
  // The function itself is passed, so it runs for the first render only. Two of the bars below get
  // this same object, so both work on one set of filters.
  const [sheets] = useState(requisitions);
  return (
    <PageGround>
      <View style={{ gap: Sizes.dp8 }}>
        <StatisticsTimeFilterView filters={sheets} />
        <KivSearchBarWithFilter placeholder="姓名、手机号" filters={queue} qrScanGenerator={async (code) => code} />
        <SearchBarWithFilter placeholder="药品名称/条形码" filters={sheets} />
        <Registrations />
        <View style={{ paddingHorizontal: Sizes.listHorizontalMargin, backgroundColor: Colors.white }}>
          <Kept<Filters | undefined> value={undefined}>
            {(selection, keep) => <TimeSelectView defaultFilterInfo={selection} onChange={keep} />}
          </Kept>
        </View>
        <Kept value="">
          {(text, keep) => <SearchBarWithButton placeholder="请输入模版名称" value={text} onChange={keep} />}
        </Kept>
      </View>
    </PageGround>
  );
};
