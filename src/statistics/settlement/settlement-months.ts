import { Filters } from "@/base-ui/widgets/filter/filters";
import { TimeUtils } from "@/common-base-module/time-utils";

const monthsOffered = 12;

/** The calendar month that was `monthsBack` months ago. */
export function pastMonth(monthsBack: number, today = new Date()) {
  const beginDate = new Date(today.getFullYear(), today.getMonth() - monthsBack, 1);
  const endDate = new Date(beginDate.getFullYear(), beginDate.getMonth() + 1, 0);
  return { title: TimeUtils.formatDate(beginDate, "yyyy年MM月"), info: { beginDate, endDate } };
}

/** Filters for the past months, of which the latest is selected. There are no statements for the current month yet. */
export function monthFilters(): Filters {
  const filters = Array.from({ length: monthsOffered }, (_, index) => ({
    ...pastMonth(index + 1),
    id: index + 1,
    exclusive: true,
    isDefault: index === 0,
    select: index === 0,
  }));
  return new Filters([{ filters }]);
}
