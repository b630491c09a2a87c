/*
 * Puts together up to four centred lines of text for a parcel: recipient, address, courier with
 * order number, and the other sheets of the same visit. It keeps no state, and an entry without
 * text is left out.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { Patient } from "@/data/patient/patient";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { DispensingSheet } from "../data/dispensing-sheet";

interface Props {
  patient: Patient | undefined;
  /**
   * Without it the recipient falls back to the patient's name, and the notice for a lacking order
   * number is used.
   */
  deliveryInfo: DeliveryInfo | undefined;
  otherDispensingSheets: readonly DispensingSheet[];
}

/** Shows the address and the courier of a parcel, and the visit's other medicines. */
export function CompleteShipmentConfirmationView({ patient, deliveryInfo, otherDispensingSheets }: Props): ReactNode {
  // The default applies to undefined only, so an empty `deliveryName` isn't replaced.
  const { deliveryName = patient?.name, deliveryMobile, deliveryCompany, deliveryOrderNo } = deliveryInfo ?? {};
  const others = otherDispensingSheets.map(({ pharmacyName = "", statusName = "" }) => pharmacyName + statusName);
  // `||` instead of `??` gives an empty order number the notice too.
  const lines = [
    joinTexts([deliveryName, deliveryMobile], " "),
    deliveryInfo?.displayAddress(),
    joinTexts([deliveryCompany?.name, deliveryOrderNo || "未填快递单号"], " "),
    others.length > 0 && `同次就诊：${others.join("，")}`,
  ];
  return (
    <View style={{ gap: Sizes.dp4 }}>
      {lines.map((line) =>
        line ? (
          <KivText key={line} style={[TextStyles.t16NT2, { textAlign: "center" }]}>
            {line}
          </KivText>
        ) : null,
      )}
    </View>
  );
}
