/*
 * Draws one row for a registration request, with its texts on the left and two buttons on the
 * right. It keeps no state and sends nothing itself: a press only calls the handler that the
 * parent passed in, so the parent has to do the work and remove the row afterwards.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import type { RegistrationNearestCreated } from "@/registration/data/appointment-requests";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface PanelProps {
  detail: RegistrationNearestCreated;
  handleCancelReg(): void;
  handleQuicklyReg(): void;
}

/** Shows the patient's request for an appointment, with buttons to accept or refuse it. */
export function RegNearestCreatedPanel({ detail, handleCancelReg, handleQuicklyReg }: PanelProps): ReactNode {
  // Two products "A" and "B" become "A、B". Without a product list this is undefined and with an
  // empty list it is "", so the check further down leaves out the line in both cases.
  const products = detail.registrationProducts?.map(({ displayName }) => displayName).join("、");
  return (
    <View
      style={{
        ...KIVStyles.rowAlignCenter,
        gap: Sizes.dp8,
        paddingVertical: Sizes.dp8,
        paddingLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.dp12,
        backgroundColor: Colors.Y4,
      }}
    >
      <View style={KIVStyles.flex1}>
        <KivText style={TextStyles.t14MY2}>预约申请</KivText>
        <KivText style={TextStyles.t14NT1}>{detail.wishText}</KivText>
        {products ? <KivText style={TextStyles.t14NT2}>{products}</KivText> : null}
      </View>
      <ToolBarButtonStyle2 text="拒绝" danger style={{ width: Sizes.dp56 }} onClick={handleCancelReg} />
      <ToolBarButtonStyle1 text="快速挂号" style={{ width: Sizes.dp88 }} onClick={handleQuicklyReg} />
    </View>
  );
}
