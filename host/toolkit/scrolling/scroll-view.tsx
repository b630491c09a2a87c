/*
 * Draws a scrollable element around a content element and gives the client a handle to it.
 * `useScroller` supplies the `Scroller` that reports events, and the handle, the sync group and
 * the scrolling to a child all go through that object.
 */
import { type ReactNode, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { elementProps } from "../element";
import type { HostNode, ScrollHandle, ScrollViewProps } from "../face";
import { convertStyle } from "../style";
import { scrollChildToVisible } from "./scroll-to-child";
import { joinSyncGroup } from "./sync-group";
import { useScroller } from "./use-scroller";

export function ScrollView(props: ScrollViewProps): ReactNode {
  const { horizontal, scrollEnabled = true, scrollOffsetSyncGroup: group } = props;
  const [element, scroller] = useScroller(props, horizontal ? "x" : "y");
  const content = useRef<HTMLDivElement>(null);

  useImperativeHandle(
    props.ref,
    (): ScrollHandle => ({
      hostNode: element.current as unknown as HostNode,
      scrollTo: (x, y, animated) => scroller.current?.scrollTo(x, y, animated),
      scrollToWithDuration: (x, y, duration) => scroller.current?.scrollToWithDuration(x, y, duration),
      scrollChildToVisible: (...names) => scroller.current && scrollChildToVisible(scroller.current, ...names),
    }),
    [element, scroller],
  );
  // This must come after `useScroller`, whose layout effect fills `scroller.current`. The function
  // returned by joining leaves the group on unmount or when the name changes.
  useLayoutEffect(() => (group ? joinSyncGroup(group, scroller.current!) : undefined), [group, scroller]);
  useContentSize(content, props.onContentSizeChange);

  const indicator = horizontal ? props.showsHorizontalScrollIndicator : props.showsVerticalScrollIndicator;
  let className = `host-view host-scroll ${horizontal ? "host-scroll-x" : "host-scroll-y"}`;
  if (!scrollEnabled) className += " host-scroll-off";
  // The scroll indicator reads this attribute. An unset prop counts as true, and only an explicit
  // false hides the indicator.
  return (
    <div {...elementProps({ ...props, ref: element as never }, className)} data-indicator={indicator !== false}>
      <div ref={content} className="host-view host-content" style={convertStyle(props.contentContainerStyle).css}>
        {props.children}
      </div>
    </div>
  );
}

/**
 * Reports the content's border-box size, padding included, first when observing begins and then
 * after each change.
 */
function useContentSize(
  content: React.RefObject<HTMLElement | null>,
  listener: ((width: number, height: number) => void) | undefined,
): void {
  const latest = useRef(listener);
  latest.current = listener;
  // The effect depends on whether there is a listener, not on which one, so a new inline function
  // per render doesn't restart the observer.
  const watched = !!listener;
  useLayoutEffect(() => {
    if (!watched) return;
    const observer = new ResizeObserver(([entry]) => {
      const { inlineSize, blockSize } = entry!.borderBoxSize[0]!;
      latest.current?.(inlineSize, blockSize);
    });
    observer.observe(content.current!);
    return () => observer.disconnect();
  }, [content, watched]);
}
