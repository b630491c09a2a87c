import {
  type FocusEvent,
  Fragment,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { Virtualizer, type VirtualizerHandle } from "virtua";
import { elementProps } from "../element";
import type { HostNode, ListHandle, ListViewProps } from "../face";
import { useEndReached } from "./end-reached";
import { PullToRefresh } from "./pull-to-refresh";
import { useScroller } from "./use-scroller";

/** Header and footer are drawn as rows, so that their height needn't be known. */
export function ListView(props: ListViewProps): ReactNode {
  const [element, scroller] = useScroller(props, "y");
  const virtualizer = useRef<VirtualizerHandle>(null);
  const bar = useRef<HTMLDivElement>(null);
  const [focusedRow, setFocusedRow] = useState<number[]>();
  const checkEnd = useEndReached(props, element, (list) => list.scrollHeight - list.clientHeight - list.scrollTop);
  usePull(props, element, bar);

  const before = props.header ? 1 : 0;
  const firstRow = useRef(before);
  firstRow.current = before;
  useImperativeHandle(
    props.ref,
    (): ListHandle => ({
      hostNode: element.current as unknown as HostNode,
      scrollTo: (x, y, animated) => scroller.current?.scrollTo(x, y, animated),
      scrollToIndex: (_x, index, animated = true) => {
        scroller.current?.expectScript();
        virtualizer.current?.scrollToIndex(firstRow.current + index, { smooth: animated });
      },
    }),
    [element, scroller],
  );

  // Rows are built anew when the client renders the list, but kept while only the list itself renders to scroll. So
  // React skips the rows that stay in view.
  const build = useMemo(() => {
    const rows = new Map<number, ReactElement>();
    return (_: unknown, index: number): ReactElement => {
      const row = rows.get(index) ?? buildRow(props, index - (props.header ? 1 : 0));
      rows.set(index, row);
      return row;
    };
  }, [props]);

  /** Keeps a row that has the focus when it is scrolled away, because its input would lose text and keyboard. */
  const keepFocused = (event: FocusEvent) => {
    const row = event.target.closest(".host-list > * > *") as HTMLElement | null;
    if (row?.parentElement?.parentElement === element.current)
      setFocusedRow([virtualizer.current!.findItemIndex(row.offsetTop)]);
  };

  return (
    <div
      {...elementProps({ ...props, ref: element as never }, "host-view host-scroll host-scroll-y host-list")}
      data-indicator={props.showScrollIndicator !== false}
      onFocus={keepFocused}
    >
      <div ref={bar} className="host-pull" />
      <Virtualizer
        ref={virtualizer}
        data={{ length: before + props.numberOfRows + (props.footer ? 1 : 0) }}
        keepMounted={focusedRow}
        onResize={checkEnd}
      >
        {build}
      </Virtualizer>
    </div>
  );
}

function buildRow(props: ListViewProps, index: number): ReactElement {
  if (index < 0) return <Fragment key="header">{props.header}</Fragment>;
  if (index >= props.numberOfRows) return <Fragment key="footer">{props.footer}</Fragment>;
  return <Fragment key={`row ${props.getRowKey?.(index) ?? index}`}>{props.renderRow(index)}</Fragment>;
}

function usePull(props: ListViewProps, list: RefObject<HTMLElement | null>, bar: RefObject<HTMLElement | null>): void {
  const latest = useRef(props);
  latest.current = props;
  const pull = useRef<PullToRefresh>(null);
  const enabled = !!props.onRefresh;
  useLayoutEffect(() => {
    if (!enabled) return;
    const created = new PullToRefresh(list.current!, bar.current!, () => {
      latest.current.onRefresh?.();
      // a client that doesn't set `refreshing` doesn't report the end either, so hide the spinner after a second
      setTimeout(() => latest.current.refreshing || created.complete(), 1000);
    });
    pull.current = created;
    return () => created.dispose();
  }, [enabled, list, bar]);
  useLayoutEffect(() => {
    if (props.refreshing) pull.current?.start();
    else pull.current?.complete();
  }, [props.refreshing]);
}
