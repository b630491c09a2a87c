/*
 * Draws an on/off switch whose value belongs to its owner. A tap only reports the opposite value;
 * when the owner passes it back, `componentDidUpdate` sends the knob to its new place. The track's
 * colour and the label come straight from `checked` in `render`, while the knob's place lives in a
 * `HostAnimation` that must be destroyed with the component.
 */
import { HostAnimation, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { hexa2hex } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../base-component";
import { KivView } from "../views/kiv-view";
import { TouchArea } from "./touch-area";

export interface KivSwitchProps {
  /**
   * Absent means off.
   */
  checked?: boolean | undefined;
  /** The switch changes only when its owner passes the new value. */
  onChange?: ((checked: boolean) => void) | undefined;
  /** the track's colour when the switch is off, drawn paler */
  closeColor?: string | undefined;
  width?: number | undefined;
  height?: number | undefined;
  disable?: boolean | undefined;
}

/**
 * The space between the knob and the edge of the track.
 */
const gap = 2;

export class KivSwitch extends BaseComponent<KivSwitchProps> {
  /**
   * Starts and ends at the same place, so a switch that is on from the beginning is drawn there
   * without sliding.
   */
  private readonly position = new HostAnimation({ startValue: this.target, toValue: this.target, duration: 140 });

  /**
   * With a height of 25 the knob is 25 - 2 * 2 = 21.
   */
  private get size() {
    const { width = Sizes.dp41, height = Sizes.dp25 } = this.props;
    // rounded, because a knob with a fraction of a pixel looks oval
    return { width, height, knob: Math.round(height - 2 * gap) };
  }

  /**
   * The knob's left edge. For a track 41 wide and a knob of 21 it is 2 when off and 41 - 21 - 2 =
   * 18 when on, which leaves the same gap of 2 at the right.
   */
  private get target(): number {
    const { width, knob } = this.size;
    return this.props.checked ? width - knob - gap : gap;
  }

  /**
   * Compared as booleans, so a change from undefined to false doesn't start the animation.
   */
  override componentDidUpdate(previous: KivSwitchProps): void {
    if (!!previous.checked !== !!this.props.checked) this.position.update({ toValue: this.target });
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.position.destroy();
  }

  /**
   * Stores nothing: until the owner answers, another tap reports the same value again.
   */
  private readonly toggle = (): void => this.props.onChange?.(!this.props.checked);

  /**
   * A disabled switch gets no `onClick` and is drawn paler, but still shows its value.
   */
  override render(): ReactNode {
    const { checked, closeColor = Colors.T4, disable } = this.props;
    const { width, height, knob } = this.size;
    return (
      <KivView
        accessibilityLabel={checked ? "已开启" : "已关闭"}
        onClick={disable ? undefined : this.toggle}
        style={{
          width,
          height,
          borderRadius: height / 2,
          justifyContent: "center",
          opacity: disable ? 0.45 : 1,
          backgroundColor: checked ? Colors.mainColor : hexa2hex(closeColor, 0.45),
        }}
      >
        <View
          style={{
            width: knob,
            height: knob,
            borderRadius: knob / 2,
            backgroundColor: Colors.white,
            shadowColor: Colors.black,
            shadowOpacity: 0.25,
            shadowOffset: { x: 0, y: 1 },
            shadowRadius: 2,
            transform: [{ translateX: this.position }],
          }}
        />
        <TouchArea width={width} height={height} />
      </KivView>
    );
  }
}
