import { type HostNode, type ScrollHandle, ScrollView, type ScrollViewProps } from "@host";
import { Component, createRef, type ReactNode } from "react";

export type KivScrollViewProps = Omit<ScrollViewProps, "ref">;

/** Scrolls content that is drawn completely. For long lists use `KivListView`. */
export class KivScrollView extends Component<KivScrollViewProps> {
  private readonly handle = createRef<ScrollHandle>();

  get hostNode(): HostNode | null {
    return this.handle.current?.hostNode ?? null;
  }

  scrollTo(x: number, y: number, animated = true): void {
    this.handle.current?.scrollTo(x, y, animated);
  }

  scrollToWithDuration(x: number, y: number, duration: number): void {
    this.handle.current?.scrollToWithDuration(x, y, duration);
  }

  /** scrolls a child into view; `first` and `last` are the scroll names of markers at the ends of the content */
  scrollChildToVisible(child: string, first?: string, last?: string, animated = true): void {
    this.handle.current?.scrollChildToVisible(child, first, last, animated);
  }

  override render(): ReactNode {
    return <ScrollView {...this.props} ref={this.handle} />;
  }
}

export { KivScrollView as KivScrollView2 };
