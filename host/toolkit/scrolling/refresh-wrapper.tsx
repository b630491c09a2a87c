/*
 * Lets the user pull wrapped content down to ask for new data. A layout effect ties one
 * `PullToRefresh` to the area and its bar for as long as pulling is enabled, and the ref handle
 * starts or completes whichever instance is current.
 */
import { type ReactNode, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { elementProps } from "../element";
import type { HostNode, RefreshWrapperProps } from "../face";
import { PullToRefresh } from "./pull-to-refresh";

export function RefreshWrapper(props: RefreshWrapperProps): ReactNode {
  const { enabled = true } = props;
  const area = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLDivElement>(null);
  const pull = useRef<PullToRefresh>(null);
  // The pull is created once and outlives many renders, so it reads the newest `onRefresh` through
  // this ref.
  const latest = useRef(props);
  latest.current = props;

  useLayoutEffect(() => {
    if (!enabled) return;
    const created = new PullToRefresh(area.current!, bar.current!, () => latest.current.onRefresh?.());
    pull.current = created;
    return () => {
      created.complete();
      created.dispose();
      pull.current = null;
    };
  }, [enabled]);
  useImperativeHandle(
    props.ref,
    () => ({
      // While disabled there is no instance, so both calls do nothing.
      startRefresh: () => pull.current?.start(),
      refreshComplete: () => pull.current?.complete(),
    }),
    [],
  );

  return (
    <div {...elementProps({ ...props, ref: area as never as React.Ref<HostNode> }, "host-view host-refresh")}>
      <div ref={bar} className="host-pull" />
      {props.children}
    </div>
  );
}
