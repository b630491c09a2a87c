/*
 * Asks the user to confirm a decision that the caller passes in as `pass`, and hands back the
 * comment typed with it. Calling `show` on a subclass renders that subclass, whose overridden text
 * methods fill the layout built by `render`. Each keystroke goes into the state, so `render`
 * decides anew whether the confirm button can act. Confirming pops a result and cancelling pops
 * nothing, which is how the promise of `show` tells them apart.
 */
import { View } from "@host";
import { createElement, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface InventoryDialogProps {
  /** The decision, if it was already made and only needs to be confirmed. */
  pass?: boolean | undefined;
  /** whether to ask for a comment when approving, too */
  needReason?: boolean | undefined;
}

export interface InventoryDialogResult {
  status: true;
  comment?: string;
}

const longestComment = 200;

/**
 * Confirms a decision about an order. Refusing needs a reason. Subclasses contain the texts for each kind of order and
 * step.
 */
export class InventoryDialog<P extends InventoryDialogProps = InventoryDialogProps> extends BaseComponent<
  P,
  { comment: string }
> {
  /**
   * Holds the text as typed. `render` trims it, so an input of spaces counts as empty.
   */
  override state = { comment: "" };

  /** Returns undefined if the user cancels. */
  static async show<P extends InventoryDialogProps>(
    this: new (
      props: P,
    ) => InventoryDialog<P>,
    props: P,
  ): Promise<InventoryDialogResult | undefined> {
    // `this` is the class on which `show` was called, so it must be called as a method of that
    // class; a detached reference would lose it.
    return showDialog<InventoryDialogResult>(createElement(this, props));
  }

  protected _renderReviewStatus(): ReactNode {
    return this.renderDecision("审核结果", "通过", "不通过");
  }
  protected getReviewPassViewText(): string {
    return "审核通过后将会实时更新库存信息";
  }
  /**
   * An empty text leaves out the note, because `render` only shows one that isn't empty.
   */
  protected getReviewFailInputDesc(): string {
    return "";
  }
  protected getReviewFailInputPlaceholder(): string {
    return "请输入原因";
  }

  protected renderDecision(title: string, passed: string, refused: string): ReactNode {
    // An undefined `pass` counts as a refusal, here and in `render`.
    const { pass } = this.props;
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
        <KivText style={TextStyles.t16NT1}>{title}</KivText>
        <KivText style={pass ? TextStyles.t16NM : TextStyles.t16NR2}>{pass ? passed : refused}</KivText>
      </View>
    );
  }

  private _submitReviewStatus(comment: string): void {
    // Spreading an empty string adds nothing, so without a comment the result is just `{ status:
    // true }` and has no `comment` key.
    KIVNavigator.pop({ status: true, ...(comment && { comment }) } satisfies InventoryDialogResult);
  }

  private renderReasonInput(): ReactNode {
    return (
      <View
        style={{ height: Sizes.dp96, padding: Sizes.dp10, borderRadius: Sizes.dp4, backgroundColor: Colors.whiteSmoke }}
      >
        <KivTextInput
          autoFocus={!this.props.pass}
          multiline
          maxLength={longestComment}
          placeholder={this.getReviewFailInputPlaceholder()}
          style={{ flex: 1 }}
          onChangeText={(comment) => this.setState({ comment })}
        />
      </View>
    );
  }

  override render(): ReactNode {
    const { pass, needReason } = this.props;
    const comment = this.state.comment.trim();
    const asksReason = !pass || needReason;
    const note = asksReason ? this.getReviewFailInputDesc() : this.getReviewPassViewText();
    // A refusal without a comment gets a grey button with no `onClick`. An approval can always be
    // confirmed, even if `needReason` shows the input and it stays empty.
    const confirm =
      pass || comment
        ? { onClick: () => this._submitReviewStatus(comment) }
        : { textStyle: TextStyles.t18MM.copyWith({ color: Colors.T2 }) };
    return Object.assign(new DialogBuilder(), {
      content: (
        <View style={{ gap: Sizes.dp12 }}>
          {this._renderReviewStatus()}
          {!!note && <KivText style={TextStyles.t14NT2}>{note}</KivText>}
          {asksReason && this.renderReasonInput()}
        </View>
      ),
      button: new DialogButtonBuilder()
        .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: () => KIVNavigator.pop() })
        .appendButton({ text: "确定", ...confirm }),
    }).buildBox();
  }
}
