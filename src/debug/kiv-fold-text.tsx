import type { HostLayoutEvent } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivText, type KivTextProps } from "@/base-ui/views/kiv-text";

interface KivFoldTextProps extends Omit<KivTextProps, "onClick" | "onLayout"> {
  /** Without it, the text is never folded. */
  lineHeight?: number | undefined;
  /** the number of visible lines when folded */
  numberOfLines?: number | undefined;
  onChangeModel?: ((showMore: boolean) => void) | undefined;
  onClick?: (() => void) | undefined;
}

/** A text that is folded if it is long. A tap unfolds or folds it. */
export class KivFoldText extends BaseComponent<KivFoldTextProps, { canChangeModel: boolean; showMore: boolean }> {
  override state = { canChangeModel: false, showMore: true };

  private readonly fold = ({ layout }: HostLayoutEvent): void => {
    const { lineHeight, numberOfLines = 1 } = this.props;
    if (this.state.canChangeModel || !lineHeight || layout.height <= lineHeight * numberOfLines) return;
    this.setState({ canChangeModel: true, showMore: false });
  };

  private readonly tap = (): void => {
    const { canChangeModel, showMore } = this.state;
    if (canChangeModel) {
      this.props.onChangeModel?.(!showMore);
      this.setState({ showMore: !showMore });
    }
    this.props.onClick?.();
  };

  override render(): ReactNode {
    const { lineHeight, numberOfLines = 1, onChangeModel, ...text } = this.props;
    return (
      <KivText
        {...text}
        numberOfLines={this.state.showMore ? undefined : numberOfLines}
        onLayout={this.fold}
        onClick={this.tap}
      />
    );
  }
}
