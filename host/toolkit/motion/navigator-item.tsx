import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { BackRoute, BackRouteContext, leadBackTo } from "../back";
import { cssColor } from "../color";
import { elementProps } from "../element";
import type { HostNode, NavigatorItemProps } from "../face";
import { keepOut } from "./keep-out";
import { enter, leave } from "./navigator-item-motion";
import "./navigator-item.css";

export function NavigatorItem(props: NavigatorItemProps): ReactNode {
  const { active, closing = false, transition = "ordinary", maskColor, passThrough } = props;
  const [route] = useState(() => new BackRoute());
  route.onBack = props.onBack;
  const answersBack = active && !closing;
  useLayoutEffect(() => (answersBack ? leadBackTo(route) : undefined), [route, answersBack]);

  const content = useRef<HostNode>(null);
  const mask = useRef<HTMLDivElement>(null);
  const fadingMask = () => (props.enableBackgroundAnimation ? mask.current : null);
  const isOutOfReach = !answersBack && !passThrough;
  useLayoutEffect(() => (isOutOfReach ? keepOut(elementOf(content.current)) : undefined), [isOutOfReach]);
  const latest = useRef(props);
  latest.current = props;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the way in is shown once
  useLayoutEffect(() => enter(elementOf(content.current), fadingMask(), transition), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the way out is the one that was asked for when it began
  useLayoutEffect(() => {
    if (!closing) return;
    const time = leave(elementOf(content.current), fadingMask(), transition);
    // with a timer, because a hidden tab runs no animations but the route must still close
    const timer = setTimeout(() => latest.current.onClosed?.(), time);
    return () => clearTimeout(timer);
  }, [closing]);

  const tap = (event: MouseEvent<HTMLElement>) => {
    event.stopPropagation();
    const beside = event.target === mask.current || event.target === elementOf(content.current);
    if (beside && !closing) props.onTouchOutside?.();
  };
  const dom = elementProps(
    { ...props, ref: content },
    `host-view host-layer-content${passThrough ? " host-through" : ""}`,
  );
  return (
    <div className={passThrough ? "host-layer host-layer-through" : "host-layer"} onClick={tap}>
      {maskColor !== undefined && (
        <div ref={mask} className="host-layer-mask" style={{ background: cssColor(maskColor as string | number) }} />
      )}
      <div {...dom}>
        <BackRouteContext value={route}>{props.children}</BackRouteContext>
      </div>
      {/* covers the page that is closing, so that a second tap can't reach its buttons */}
      {closing && <div className="host-layer-shield" />}
    </div>
  );
}

const elementOf = (node: HostNode | null) => node as unknown as HTMLElement;
