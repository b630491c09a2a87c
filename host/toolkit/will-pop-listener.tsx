/*
 * Registers a back listener for its children with the current route and in a list of all mounted
 * ones, for as long as it has an onWillPop handler.
 */
import { type ReactNode, useContext, useLayoutEffect, useRef } from "react";
import { type BackListener, BackRouteContext, mountedListeners } from "./back";
import type { WillPopListenerProps } from "./face";

export function WillPopListener(props: WillPopListenerProps): ReactNode {
  const route = useContext(BackRouteContext);
  const element = useRef<HTMLDivElement>(null);
  const latest = useRef(props);
  // Renewed on each render, so the registered listener calls the newest handlers without being
  // registered again.
  latest.current = props;
  const handles = props.onWillPop !== undefined;

  useLayoutEffect(() => {
    if (!handles || !element.current) return;
    const listener: BackListener = {
      element: element.current,
      onWillPop: (fromEdgeGesture) => latest.current.onWillPop?.(fromEdgeGesture),
      hasUnsavedWork: () => latest.current.hasUnsavedWork?.() === true,
      // A getter, so that the value is read when asked for, not when registered.
      get continuousClick() {
        return latest.current.continuousClick === true;
      },
    };
    route.listeners.add(listener);
    mountedListeners.add(listener);
    return () => {
      mountedListeners.delete(listener);
      route.listeners.delete(listener);
    };
  }, [route, handles]);

  // Marks the place in the document without adding a box to the layout.
  return (
    <div ref={element} style={{ display: "contents" }}>
      {props.children}
    </div>
  );
}
