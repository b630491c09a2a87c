import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { TextStyles } from "@/theme/text-styles";

/** Who gets the parcel, and where. */
export const AddressText = ({ info }: { info: DeliveryInfo }): ReactNode => (
  <>
    <KivText style={TextStyles.t16NT1}>{`${info.deliveryName ?? ""} ${info.deliveryMobile ?? ""}`.trim()}</KivText>
    <KivText style={TextStyles.t14NT2}>{info.displayAddress()}</KivText>
  </>
);
