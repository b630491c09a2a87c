/*
 * Provides two pages for the treatment text: a plain one that takes over its parent's behaviour,
 * and one that replaces the content with tabs of dental steps. In the latter a tapped step goes
 * through `handleSelectChip` into the same text that can be typed.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { DentistryRecordOptions } from "./dentistry-record-options";
import { addPiece } from "./record-pieces";
import { ToothRowInputPage } from "./tooth-row-input-page";

const fullStop = "。";

/** What was done in the visit, as text. */
export class OutpatientDisposalInputPage extends ToothRowInputPage {
  override pageDisplayName = "处置";
}

/** Offers the steps of dental treatments, too. */
export class DentistryDisposalInputPage extends OutpatientDisposalInputPage {
  /**
   * Passes "。" to `addPiece`, so that steps are parted by full stops.
   */
  override handleSelectChip({ info }: ChipTap<string>): void {
    this.setInputValue(addPiece(this.inputValue, info, fullStop));
  }

  /**
   * Each option group becomes a tab, and each of its children a row with the label on the left and
   * the chips on the right. The label is also handed on as the type of the chips, though
   * `handleSelectChip` above looks at `info` alone.
   */
  override renderContent(): ReactNode {
    return this.renderInTabs(
      DentistryRecordOptions.disposalsOptions.map(({ label: title, children }) => ({
        title,
        content: children.map(({ label, options }) => (
          <View key={label} style={{ flexDirection: "row", paddingLeft: Sizes.dp16 }}>
            <KivText style={[TextStyles.t16MT1, { width: pxToDp(36), paddingTop: Sizes.dp13 }]}>{label}</KivText>
            <View style={KIVStyles.flex1}>{this._createItem(options, label)}</View>
          </View>
        )),
      })),
    );
  }
}
