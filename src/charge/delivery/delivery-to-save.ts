import { mayOverwrite } from "@/base-ui/dialog/drop-changes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { isContested, onTopOf } from "@/common-base-module/merge";
import type { DeliveryInfo } from "@/data/patient/delivery-info";

/** What people change of a parcel or an address. A place is one thing with its street. */
function partsOf(info: DeliveryInfo) {
  const { deliveryName, deliveryMobile, deliveryCountryCode, deliveryOrderNo, deliveryPayType } = info;
  const { id, name } = info.deliveryCompany ?? {};
  const parts = { deliveryName, deliveryMobile, deliveryCountryCode, deliveryOrderNo, deliveryPayType };
  return { ...parts, deliveryCompany: { id, name }, place: info.address() };
}

/**
 * The user's changes upon what colleagues have stored since he has opened the parcel or address. Asks before they
 * replace a colleague's; answers nothing if he doesn't want that.
 */
export async function deliveryToSave(
  stored: DeliveryInfo,
  edited: DeliveryInfo,
  opened: DeliveryInfo,
): Promise<DeliveryInfo | undefined> {
  const [theirs, mine, former] = [stored, edited, opened].map(partsOf);
  if (isContested(theirs!, mine!, former!) && !(await mayOverwrite("收货信息"))) return undefined;
  const { place, ...parts } = onTopOf(theirs!, mine!, former!);
  return Object.assign(JsonMapper.copy(edited), parts, place);
}
