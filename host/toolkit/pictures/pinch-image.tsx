/*
 * Shows a picture in a clipped area and lets `PinchGesture` enlarge and move it. The gesture
 * writes its transform straight to the inner div, so pinching needs no rendering by React.
 */
import { type ReactNode, type Ref, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { elementProps } from "../element";
import type { ElementProps, HostNode } from "../face";
import { Image } from "./image";
import { PinchGesture } from "./pinch-image-gesture";

const whole = { width: "100%", height: "100%" };

export function PinchImage(
  props: ElementProps & {
    ref?: Ref<{ resetToInitialState(): void }>;
    src: string;
    maxScale?: number;
    onClick?: () => void;
  },
): ReactNode {
  const { src, maxScale = 10 } = props;
  const area = useRef<HostNode>(null);
  const content = useRef<HTMLDivElement>(null);
  const gesture = useRef<PinchGesture>(null);

  // Runs once after mounting, when both elements exist. It must stay above the next effect, which
  // already needs the gesture; the function returned by `listen` removes the listeners on
  // unmounting.
  useLayoutEffect(() => {
    gesture.current = new PinchGesture(area.current as unknown as HTMLElement, content.current!);
    return gesture.current.listen();
  }, []);
  useLayoutEffect(() => {
    gesture.current!.maxScale = maxScale;
  }, [maxScale]);
  useImperativeHandle(props.ref, () => ({ resetToInitialState: () => gesture.current?.reset() }), []);

  // `style` is taken out so that `overflow` can be set after it: an enlarged picture must not
  // cover what surrounds the area.
  const { style, ...dom } = elementProps({ ...props, ref: area }, "host-view");
  return (
    <div {...dom} style={{ ...style, overflow: "hidden" }}>
      <div ref={content} style={whole}>
        <Image src={src} resizeMode="contain" style={whole} />
      </div>
    </div>
  );
}
