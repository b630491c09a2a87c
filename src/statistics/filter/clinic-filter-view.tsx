/*
 * Shows a drop-down with the whole chain and its clinics. The parent owns the choice: it passes
 * `chosen` and gets the new one through `onChange`, while the loaded list is kept here.
 */
import type { ReactNode } from "react";
import { useEffect, useMemo, useState } from "react";
import { DropDownFilterView } from "@/base-ui/widgets/filter/drop-down-filter-view";
import { Filters } from "@/base-ui/widgets/filter/filters";
import type { ChainClinicRow } from "@/user-center/clinic-agent";

export interface StatClinic {
  /** empty: the whole chain */
  id: string;
  name: string;
}

export const wholeChain: StatClinic = { id: "", name: "全部门店" };

export type ClinicRow = Pick<ChainClinicRow, "id" | "name" | "shortName" | "chainAdmin">;

/**
 * Skips the chain's head office and rows without an id, which would look like `wholeChain`. Empty
 * names fall through to the next: short name, name, id.
 */
const clinicsIn = (rows: readonly ClinicRow[]): StatClinic[] =>
  rows.flatMap(({ id, name, shortName, chainAdmin }) =>
    chainAdmin || !id ? [] : { id, name: shortName || name || id },
  );

/** Lets the head office choose the clinic whose figures it sees. */
export function ClinicFilterView({
  chosen,
  load,
  onChange,
}: {
  chosen: StatClinic;
  load: () => Promise<ClinicRow[]>;
  onChange: (clinic: StatClinic) => void;
}): ReactNode {
  const [clinics, setClinics] = useState<StatClinic[]>([]);
  // Runs again when `load` changes, so the parent should pass the same function on each render.
  useEffect(() => {
    // if the list can't be loaded, the choice stays as it is
    void load()
      .then(clinicsIn)
      .then(setClinics, () => {});
  }, [load]);
  const filters = useMemo(() => {
    // Until the list arrives, or if it lacks the chosen clinic, that clinic is added so that the
    // selection stays visible.
    const isListed = !chosen.id || clinics.some(({ id }) => id === chosen.id);
    const items = [wholeChain, ...clinics, ...(isListed ? [] : [chosen])].map((clinic, index) => ({
      id: index + 1,
      title: clinic.name,
      info: clinic,
      exclusive: true,
      isDefault: index === 0,
      select: clinic.id === chosen.id,
    }));
    return new Filters([{ filters: items }]);
  }, [clinics, chosen]);
  return (
    <DropDownFilterView
      filters={filters}
      filterGroup={filters.filters[0]!}
      onChange={(selection) => onChange(selection.getCurrentItems()[0]?.info ?? wholeChain)}
    />
  );
}
