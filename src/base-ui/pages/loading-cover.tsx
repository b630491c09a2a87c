import { HostAnimation, View } from "@host";
import { Component, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { LoadingView } from "../views/loading-view";

/** Milliseconds before the spinner shows. Most pages load faster, and a box that only flashes up disturbs. */
const patience = 300;

/** the wait that ended last: a page whose module has loaded goes on waiting for its data */
let lastWait = { start: 0, end: 0 };

/** Lies over a page that has nothing to show yet. */
export class LoadingCover extends Component {
  private readonly opacity = new HostAnimation({ startValue: 0, toValue: 1, duration: 140 });
  private start = Date.now();

  override componentDidMount(): void {
    if (this.start - lastWait.end < 100) this.start = lastWait.start;
    const delay = this.start + patience - Date.now();
    this.opacity.update(delay > 0 ? { delay } : { startValue: 1 });
  }

  override componentWillUnmount(): void {
    this.opacity.destroy();
    lastWait = { start: this.start, end: Date.now() };
  }

  override render(): ReactNode {
    return (
      <View
        accessibilityLabel="加载中"
        style={{ ...KIVStyles.absoluteFill, ...KIVStyles.centerChild, zIndex: 999, backgroundColor: Colors.white }}
      >
        <View
          style={{
            ...KIVStyles.centerChild,
            width: 80,
            height: 80,
            borderRadius: 6,
            backgroundColor: "#091E42A3",
            opacity: this.opacity,
          }}
        >
          <LoadingView size={24} />
        </View>
      </View>
    );
  }
}
