import type { FilterGroupFields } from "@/base-ui/widgets/filter/filters";
import { organName } from "../data/organ-name";
import { pickClinic } from "../dialogs/pick-clinic";
import { oneOf } from "./order-filters";

/** One of the chain's clinics, at first all. `word` tells its part in the order. */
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
