import { Properties } from "../clinic/properties";
import type { Clinic } from "../people/people";
import type { World } from "../world";

/** Whether the clinic charges and refunds only whole sheets: nobody there can choose single lines. */
export const isWholeOnly = (world: World, { clinicId }: Clinic): boolean =>
  !!world.store(Properties).read("clinic", clinicId, "chargeConfig.openWholeSheetOperateEnable");
