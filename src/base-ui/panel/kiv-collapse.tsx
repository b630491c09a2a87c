/*
 * Shows its children followed by a button that switches between all of them and the first alone.
 * The choice lives in the component's state, and each tap flips it.
 */
import { Children, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { TouchArea } from "../buttons/touch-area";
import { IconFontView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";

export interface KivCollapseProps {
  /** expanded at the start */
  defaultStatus?: boolean | undefined;
  /** whether to show how many members are hidden */
  showCount?: boolean | undefined;
  children?: ReactNode;
}

/** A group that can be collapsed to its first member. */
export class KivCollapse extends BaseComponent<KivCollapseProps, { showMore: boolean }> {
  /**
   * A subclass can put another component here, provided it takes the same props as KivView.
   */
  protected readonly Button: typeof KivView = KivView;
  /**
   * The prop is read once, so changing it later neither opens nor closes the group.
   */
  override state = { showMore: this.props.defaultStatus ?? true };

  override render(): ReactNode {
    const { showMore } = this.state;
    // toArray drops null, undefined and booleans, so a child switched off by a condition isn't
    // counted.
    const members = Children.toArray(this.props.children);
    // With one member or none there is nothing to hide, hence no button.
    if (members.length < 2) return members;
    const { Button } = this;
    // Three members give "(2)", as the first stays visible. Only the collapsed label uses it.
    const count = this.props.showCount ? `(${members.length - 1})` : "";
    return (
      <>
        {showMore ? members : members[0]}
        <Button
          style={{ ...KIVStyles.rowAlignCenter, marginTop: Sizes.dp8 }}
          onClick={() => this.setState({ showMore: !showMore })}
        >
          <KivText style={TextStyles.t14NT6}>{showMore ? "收起" : `展开${count}`}</KivText>
          <IconFontView name={showMore ? "arrow-up-big" : "arrow-down-big"} size={Sizes.dp16} color={Colors.T6} />
          <TouchArea width={Sizes.dp44} height={Sizes.dp20} />
        </Button>
      </>
    );
  }
}
