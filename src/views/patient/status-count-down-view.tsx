/*
 * Shows a status in its color beside the time that has passed since it began. The duration isn't
 * stored: each render works it out from `since` and the device's clock. A timer started on mount
 * asks for a new render every 30 seconds, so the text moves on even if no props change.
 */
import type { ReactNode } from "react";
import { interval } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { DropdownArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface StatusCountDownProps {
  statusText: string | undefined;
  color: string;
  /** by this device's clock; without it only the status is shown */
  since?: Date | undefined;
  /** changes the status */
  onClick?: (() => void) | undefined;
}

const halfAMinute = 30_000;

/** A status and how long it has lasted. */
export class StatusCountDownView extends BaseComponent<StatusCountDownProps> {
  override componentDidMount(): void {
    super.componentDidMount();
    // Starts whether or not `since` is set, so a `since` that arrives later is kept up to date
    // too. The disposable bag ties the subscription to this component.
    interval(halfAMinute)
      .subscribe(() => this.requestRender())
      .addToDisposableBag(this);
  }

  override render(): ReactNode {
    const { statusText, color, since, onClick } = this.props;
    // At least one millisecond is passed on: a `since` that lies 5 seconds ahead of this clock
    // gives 1 and not -5000.
    const duration = since && TimeUtils.formatDuration(Math.max(Date.now() - since.getTime(), 1), true, true, true);
    return (
      <KivView
        airTestKey={onClick && "更改状态"}
        // as easy to hit as a button
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp4,
          paddingVertical: Sizes.dp12,
          marginVertical: -Sizes.dp12,
        }}
        onClick={onClick}
      >
        <KivText style={TextStyles.t14NT3}>{duration}</KivText>
        <KivText style={TextStyles.t14NT3.copyWith({ color })}>{statusText}</KivText>
        {onClick && <DropdownArrowView />}
      </KivView>
    );
  }
}
