/*
 * Runs style animations forwards when a view mounts and backwards before it goes. The constructor
 * builds an entrance and an exit for each key of `animation`, and `render` binds the view to one
 * of the two sets according to `animationStatus`. An owner that wants the exit to be seen must
 * await `destroy()` before removing the component, since unmounting destroys the animations at
 * once.
 */
import { HostAnimation, type HostAnimationOptions, type Style, type Transform, View } from "@host";
import { Component, type ReactNode } from "react";
import { Completer } from "@/common-base-module/async";
import { flattenStyles } from "@/theme/kiv-styles";

enum AnimationStatus {
  render = 0,
  destroy = 1,
}

export interface KivMotionProps {
  /** animations by the style member that they change; run backwards they are the exit */
  animation?: Record<string, HostAnimationOptions> | undefined;
  style?: Style | undefined;
  children?: ReactNode;
}

const transformKeys = ["translateX", "translateY", "scale", "rotate"];

/** Animates its children when they appear, and on `destroy()` before they are removed. */
export class KivMotion extends Component<KivMotionProps> {
  private readonly animationInsMap = new Map<string, HostAnimation>();
  private animationStatus = AnimationStatus.render;
  private readonly out = new Completer<void>();

  constructor(props: KivMotionProps) {
    super(props);
    for (const [key, options] of Object.entries(props.animation ?? {})) {
      const { startValue, toValue } = options;
      this.animationInsMap.set(`${key}Animation`, new HostAnimation(options));
      // Only the ends are swapped, the other options stay: an opacity that enters from 0 to 1
      // leaves from 1 to 0.
      this.animationInsMap.set(
        `${key}Animation_destroy`,
        new HostAnimation({ ...options, startValue: toValue, toValue: startValue }),
      );
    }
  }

  private get keys(): string[] {
    return Object.keys(this.props.animation ?? {});
  }

  getAnimationMapIns(key: string): HostAnimation | undefined {
    return this.animationInsMap.get(`${key}Animation`);
  }

  private exitOf(key: string): HostAnimation | undefined {
    return this.animationInsMap.get(`${key}Animation_destroy`);
  }

  override componentDidMount(): void {
    for (const key of this.keys) this.getAnimationMapIns(key)?.start();
  }

  override componentWillUnmount(): void {
    for (const animation of this.animationInsMap.values()) animation.destroy();
  }

  /** Plays the exit; resolves when it has ended. */
  async destroy(): Promise<void> {
    // Without animations nothing would resolve `out`, and the caller would wait forever.
    if (this.keys.length === 0) return;
    // Later calls start nothing new; they wait for the same promise.
    if (this.animationStatus === AnimationStatus.render) this.leave();
    await this.out.promise;
  }

  private leave(): void {
    this.animationStatus = AnimationStatus.destroy;
    // The status is a plain field, so the render that binds the view to the exit animations has to
    // be requested.
    this.forceUpdate();
    for (const key of this.keys) {
      this.getAnimationMapIns(key)?.destroy();
      const exit = this.exitOf(key);
      exit?.start(() => {
        exit.destroy();
        this.out.resolve();
      });
    }
  }

  getComputedStyle(): Style {
    const style: Style = {};
    const transform: Transform[] = [];
    for (const key of this.keys) {
      const leaving = this.animationStatus === AnimationStatus.destroy;
      const animation = leaving ? this.exitOf(key) : this.getAnimationMapIns(key);
      // Transform members must share one array: `opacity` and `scale` give `{ opacity, transform:
      // [{ scale }] }`.
      if (transformKeys.includes(key)) transform.push({ [key]: animation } as Transform);
      else style[key] = animation;
    }
    // An empty `transform` is left out, because `render` spreads this result last and it would
    // erase the one in `style`.
    return transform.length > 0 ? { ...style, transform } : style;
  }

  override render(): ReactNode {
    return (
      <View style={{ ...flattenStyles(this.props.style), ...this.getComputedStyle() }}>{this.props.children}</View>
    );
  }
}
