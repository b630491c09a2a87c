import { type ReactNode, useImperativeHandle, useLayoutEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { host } from "../../modules/host";
import { elementProps } from "../element";
import type { HostNode, HostScrollEvent, ListHandle, ReverseListProps, ScrollEvents } from "../face";
import { useEndReached } from "./end-reached";
import { watchPull } from "./pull-to-refresh";
import { distanceFromStart } from "./scroll-edge";
import { useScroller } from "./use-scroller";

/** how many rows are built at first, and each time the user nears the oldest of them */
const BATCH = 40;

/**
 * A list that begins at the bottom. Its content begins there for the browser too, which therefore keeps the position
 * when older rows are added above. Back at the newest row the old ones are removed again, so that a long list costs no
 * more than a short one.
 */
export function ReverseList(props: ReverseListProps): ReactNode {
  const { numberOfRows, renderRow, getRowKey } = props;
  const pulled = useRef(0);
  const [element, scroller] = useScroller(reverseEvents(props, pulled), "y");
  const content = useRef<HTMLDivElement>(null);
  const [room, setRoom] = useState(BATCH);
  const built = Math.min(room, numberOfRows);
  const onEndReached = built < numberOfRows ? () => setRoom(room + BATCH) : props.onEndReached;
  useEndReached({ numberOfRows: built, onEndReached }, element, (list) => distanceFromStart(list, "y"));
  const releaseOld = () => room > BATCH && element.current!.scrollTop === 0 && setRoom(BATCH);

  const latest = useRef(props);
  latest.current = props;
  useLayoutEffect(() => {
    const list = element.current!;
    const pull = (distance: number) => {
      pulled.current = distance;
      list.style.transform = distance ? `translateY(${distance}px)` : "";
      latest.current.onOverscroll?.(distance);
      scroller.current!.report();
    };
    return watchPull(list, {
      onPull: (distance) => {
        scroller.current!.drag();
        pull(distance);
      },
      onRelease: () => pull(0),
    });
  }, [element, scroller]);

  useImperativeHandle(
    props.ref,
    (): ListHandle => ({
      hostNode: element.current as unknown as HostNode,
      scrollTo: (x, y, animated) => scroller.current?.scrollTo(x, -y, animated),
      scrollToIndex: (_x, index, animated = true) => {
        if (!content.current?.children[index]) flushSync(() => setRoom(index + BATCH));
        const row = content.current?.children[index];
        if (!row) return;
        const list = element.current!;
        const above = (row as HTMLElement).offsetTop - distanceFromStart(list, "y");
        scroller.current?.scrollTo(0, list.scrollTop + above, animated);
      },
    }),
    [element, scroller],
  );

  return (
    <div {...elementProps({ ...props, ref: undefined }, "host-view host-reverse")}>
      <div ref={element} className="host-view host-scroll host-scroll-y" onScroll={releaseOld}>
        <div ref={content} className="host-view">
          {Array.from({ length: built }, (_, index) => (
            <div key={getRowKey?.(index) ?? index} className="host-view">
              {renderRow(index)}
            </div>
          ))}
        </div>
      </div>
    </div>
  );
}

/** Reports offsets from the newest row upwards, including a pull beyond the oldest one. */
function reverseEvents(props: ReverseListProps, pulled: { current: number }): ScrollEvents {
  const turn = (listener: ((event: HostScrollEvent) => void) | undefined, sign = 1) =>
    listener &&
    ((event: HostScrollEvent) => {
      const { x, y } = event.contentOffset;
      listener({ ...event, contentOffset: { x, y: (pulled.current - y) * sign } });
    });
  // on platforms other than iOS, clients expect the opposite sign when a drag or fling ends
  const atEnd = host.platform === "ios" ? 1 : -1;
  return {
    scrollEventThrottle: props.scrollEventThrottle ?? 0,
    onScroll: turn(props.onScroll),
    onScrollBeginDrag: turn(props.onScrollBeginDrag),
    onScrollEndDrag: turn(props.onScrollEndDrag, atEnd),
    onMomentumScrollBegin: turn(props.onMomentumScrollBegin),
    onMomentumScrollEnd: turn(props.onMomentumScrollEnd, atEnd),
  };
}
