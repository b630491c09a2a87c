/*
 * Draws a dialog that names the target clinic, and hands a confirmed switch to `changeClinic`.
 * `render` takes its buttons from `createButtons`, so the variant with a cancel button overrides
 * that one method and shares the rest.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";

import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TextStyles } from "@/theme/text-styles";
import type { Clinic } from "@/user-center/clinic";
import { changeClinic } from "./change-clinic";

export interface ClinicChangeDialogProps {
  /** the clinic to switch to */
  clinic: Clinic;
  /** the page to open there */
  jumpUrl?: string | undefined;
}

/** Tells the user that something belongs to another of his clinics, and offers to switch. */
export class ClinicChangeDialog extends BaseComponent<ClinicChangeDialogProps> {
  protected createButtons(): DialogButtonBuilder {
    return new DialogButtonBuilder().appendButton({ text: "确定", onClick: () => this._changeClinic() });
  }

  /**
   * False means that no switch was started, for instance because the user keeps unsaved work, so
   * the dialog closes itself. After true it is left alone: a finished switch has opened another
   * page, and a failed one has already shown its error.
   */
  protected async _changeClinic(): Promise<void> {
    if (!(await changeClinic(this.props.clinic, this.props.jumpUrl))) closePageOf(this);
  }

  override render(): ReactNode {
    const content = `需要切换到“${this.props.clinic.displayName}”后继续`;
    return Object.assign(new DialogBuilder(), { title: "切换门店", content, button: this.createButtons() }).buildBox();
  }
}

export class ClinicChangeDialogWithCancel extends ClinicChangeDialog {
  static show(props: ClinicChangeDialogProps): Promise<void> {
    return showDialog<void>(<ClinicChangeDialogWithCancel {...props} />);
  }

  /**
   * Cancelling pops the dialog without reaching `changeClinic`, so the clinic and the open pages
   * stay as they are.
   */
  protected override createButtons(): DialogButtonBuilder {
    return new DialogButtonBuilder()
      .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: () => KIVNavigator.pop() })
      .appendButton({ text: "确定", onClick: () => this._changeClinic() });
  }
}
