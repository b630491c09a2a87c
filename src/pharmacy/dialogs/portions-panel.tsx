/*
 * Frames the list of portions with a title and a confirm button, for any bloc that extends
 * PortionsBloc. The caller passes a function that creates the bloc; the panel then shares that one
 * instance with PortionsView, which changes the selection, and with the button, which confirms it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { AccessibilityLabelType } from "@/base-ui/host-views/accessibility-label-type";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { Colors } from "@/theme/colors";
import type { PortionsBloc } from "./portions-bloc";
import { PortionsView } from "./portions-view";

interface Props {
  title: string;
  confirmText: string;
  createBloc: () => PortionsBloc;
}

/** The panel for choosing the lines and quantities that are handed out or returned. */
export class PortionsPanel extends BaseBlocComponent<PortionsBloc, Props> {
  constructor(props: Props) {
    super(props);
    // Called once for each panel, so the bloc exists before the first render and isn't shared with
    // another panel.
    this.bloc = props.createBloc();
  }

  override renderContent(): ReactNode {
    const { title, confirmText } = this.props;
    return (
      <View
        style={{ flex: 1, backgroundColor: Colors.window_bg }}
        accessibilityLabel={`${AccessibilityLabelType.PAGE}-${title}`}
      >
        {BottomSheetHelper.createTitle(title, true, true)}
        <PortionsView bloc={this.bloc} />
        {BottomSheetHelper.createBottomBar({ text: confirmText, onClick: () => this.bloc.requestConfirm() })}
        <SafeAreaBottomView />
      </View>
    );
  }
}
