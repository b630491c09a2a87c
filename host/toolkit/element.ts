import type { HTMLAttributes, MouseEvent, Ref, RefCallback } from "react";
import type { ElementProps, HostNode, TouchProps } from "./face";
import { reportLayout } from "./layout-reporter";
import { showAnimations } from "./motion/animated-style";
import { convertStyle, type DrawnStyle } from "./style";
import { listenToTouches, touchEvent } from "./touch";

interface Attachable extends ElementProps, TouchProps {
  ref?: Ref<HostNode> | undefined;
  onAttachedToWindow?: () => void;
}

export type DomProps = HTMLAttributes<HTMLElement> & { ref?: Ref<any>; [data: `data-${string}`]: unknown };

/**
 * The DOM properties that all elements of the toolkit share. A page has thousands of elements, so this uses no hooks:
 * what needs the element itself is attached through its ref, only where a property asks for it.
 */
export function elementProps(props: Attachable, className: string): DomProps {
  const style = convertStyle(props.style);
  const dom: DomProps = { className: className + style.classes, style: style.css };
  if (props.onTouchMove) dom.className += " host-moves";
  if (props.accessibilityLabel) dom["aria-label"] = dom["data-label"] = props.accessibilityLabel;
  if (props.scrollName) dom["data-scroll-name"] = props.scrollName;
  const { onClick } = props;
  if (onClick) {
    dom.onClick = (event: MouseEvent<HTMLElement>) => {
      // React also reports taps on children that are drawn elsewhere in the document
      if (!event.currentTarget.contains(event.target as Node)) return;
      event.stopPropagation();
      onClick(touchEvent(event.nativeEvent));
    };
  }
  dom.ref = attachment(props, style) ?? props.ref;
  return dom;
}

const attached = new WeakSet<Element>();

function attachment(props: Attachable, style: DrawnStyle): RefCallback<HTMLElement> | undefined {
  const { onLayout, onAttachedToWindow, onLongClick, onTouchDown, onTouchMove, onTouchEnd, onTouchCancel } = props;
  const touches = onLongClick || onTouchDown || onTouchMove || onTouchEnd || onTouchCancel;
  const moves = style.animations.length > 0;
  if (!touches && !onLayout && !moves && !onAttachedToWindow) return undefined;

  return (element) => {
    if (!element) return;
    const detachments = [setRef(props.ref, element as never)];
    if (touches) detachments.push(listenToTouches(element, props));
    if (onLayout) detachments.push(reportLayout(element, onLayout));
    if (moves) detachments.push(showAnimations(element, style));
    if (onAttachedToWindow && !attached.has(element)) queueMicrotask(onAttachedToWindow);
    attached.add(element);
    return () => {
      for (const detach of detachments) detach();
    };
  };
}

/** Sets a ref of either kind, and returns a function that clears it. */
function setRef<T>(ref: Ref<T> | undefined, value: T): () => void {
  if (typeof ref === "function") {
    const cleanup = ref(value);
    return typeof cleanup === "function" ? cleanup : () => ref(null);
  }
  if (!ref) return () => {};
  ref.current = value;
  return () => {
    ref.current = null;
  };
}
