import type { FilterGroupFields } from "@/base-ui/widgets/filter/filters";
import { organName } from "../data/organ-name";
import { pickClinic } from "../dialogs/pick-clinic";
import { oneOf } from "./order-filters";

/**
 * A filter for one of the chain's clinics, which first shows all. `word` is the clinic's role in the order, for the
 * title.
 */
export function clinicGroup(id: string, firstId: number, word = ""): FilterGroupFields {
  const group = oneOf(id, `${word}门店`, firstId, []);
  group.filters?.push({
    id: firstId + 1,
    title: "指定门店",
    exclusive: true,
    asyncChange: async (item) => {
      const organ = await pickClinic({ title: `选择${word}门店`, chosenId: item.info });
      return organ && Object.assign(item, { title: `${organName(organ)}${word}`, info: organ.id });
    },
  });
  return group;
}
