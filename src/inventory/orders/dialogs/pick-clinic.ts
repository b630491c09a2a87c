/*
 * Loads the chain's clinics, leaves out `exceptId` and maps the index picked in the options sheet
 * back to a clinic.
 */
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { type Organ, organName } from "../data/organ-name";

interface Options {
  title?: string;
  chosenId?: string | undefined;
  exceptId?: string | undefined;
}

/** Lets the user choose a clinic of the chain. Returns undefined if he leaves or loading fails. */
export async function pickClinic({ title = "选择门店", chosenId, exceptId }: Options): Promise<Organ | undefined> {
  const all = await loadToOpen(() => ClinicAgent.getChainClinics());
  if (!all) return undefined;
  const clinics = all.filter(({ id }) => id !== exceptId).map(({ id, name, shortName }) => ({ id, name, shortName }));
  // Indexes refer to the filtered `clinics`, as do the options, so the filter has to come first.
  // An unknown `chosenId` gives an empty list and preselects nothing.
  const initialSelectIndexes = clinics.flatMap(({ id }, index) => (id === chosenId ? [index] : []));
  const chosen = await showOptionsBottomSheet({ title, options: clinics.map(organName), initialSelectIndexes });
  return chosen && clinics[chosen[0]!];
}
