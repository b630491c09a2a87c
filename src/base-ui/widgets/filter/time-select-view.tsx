import type { ReactNode } from "react";
import { DropDownFilterView } from "./drop-down-filter-view";
import type { Filters } from "./filters";
import { DefaultFilters } from "./time-filters";

export interface TimeSelectViewProps {
  /** the selection to show */
  defaultFilterInfo?: Filters | undefined;
  onChange?: ((selection: Filters) => void) | undefined;
}

/** A field to choose a day; today by default. */
export function TimeSelectView({ defaultFilterInfo, onChange }: TimeSelectViewProps): ReactNode {
  const filters = new DefaultFilters("今天");
  const chosen = defaultFilterInfo?.getCurrentItems() ?? [];
  if (defaultFilterInfo && chosen.length > 0) filters.fillSelectAttrs(defaultFilterInfo);
  // take the text from the selection itself, because its items may come from another set of filters
  const text = chosen.map(({ displayTitle }) => displayTitle).join(" ") || "今天";
  return <DropDownFilterView filters={filters} filterGroup={filters.filters[0]!} text={text} onChange={onChange} />;
}
