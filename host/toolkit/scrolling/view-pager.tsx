import { Children, isValidElement, type ReactNode, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { elementProps } from "../element";
import type { HostScrollEvent, ViewPagerProps } from "../face";
import { useScroller } from "./use-scroller";

export function ViewPager(props: ViewPagerProps): ReactNode {
  const { initialPage = 0, scrollEnabled = true } = props;
  const page = useRef(initialPage);
  const latest = useRef(props);
  latest.current = props;

  const select = (position: number) => {
    if (position === page.current) return;
    page.current = position;
    latest.current.onPageSelected?.({ position });
  };
  /** after a swipe, the page that fills more than half of the pager is reported before the pager has come to rest */
  const swiped = useRef(false);
  const turn = ({ contentOffset }: HostScrollEvent) => {
    swiped.current = true;
    const width = pageWidth(element.current!);
    if (width) select(Math.round(contentOffset.x / width));
  };
  const [element, scroller] = useScroller(
    {
      onScroll(event) {
        const pages = event.contentOffset.x / pageWidth(element.current!);
        if (Number.isNaN(pages)) return;
        latest.current.onPageScroll?.({ position: Math.floor(pages), offset: pages % 1 });
        if (swiped.current) turn(event);
      },
      onScrollBeginDrag() {
        swiped.current = false;
        latest.current.onScrollBeginDrag?.();
      },
      onScrollEndDrag: turn,
      onMomentumScrollBegin: turn,
      onMomentumScrollEnd: turn,
    },
    "x",
  );

  // A pager may have no width yet when it is mounted, and the width may change: keep showing the same page.
  useLayoutEffect(() => {
    const pager = element.current!;
    const observer = new ResizeObserver(() => scroller.current!.scrollTo(page.current * pageWidth(pager), 0));
    observer.observe(pager);
    return () => observer.disconnect();
  }, [element, scroller]);

  useImperativeHandle(props.ref, () => {
    const open = (position: number, animated: boolean) => {
      swiped.current = false;
      scroller.current?.scrollTo(position * pageWidth(element.current!), 0, animated);
      select(position);
    };
    return {
      setPage: (position: number) => open(position, true),
      setPageWithoutAnimation: (position: number) => open(position, false),
    };
  });

  const className = `host-view host-scroll host-pager${scrollEnabled ? "" : " host-scroll-off"}`;
  return (
    <div {...elementProps({ ...props, ref: element as never }, className)}>
      {Children.map(
        props.children,
        (child) => isValidElement(child) && <div className="host-view host-page">{child}</div>,
      )}
    </div>
  );
}

/** Not the pager's own width, which the browser rounds: over a hundred pages the error would add up. */
const pageWidth = (pager: HTMLElement): number => pager.scrollWidth / pager.childElementCount;
