/*
 * Shows its children in a view and hands the parent a handle that saves the view as a picture
 * file. `captureToFile` has `draw` turn the mounted element into a blob and only then writes it,
 * so a failed drawing rejects the promise and leaves the path untouched.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef } from "react";
import { files } from "../../modules/files/files";
import { elementProps } from "../element";
import type { CaptureHandle, ElementProps, HostNode } from "../face";

export function CaptureView(props: ElementProps & { ref?: Ref<CaptureHandle>; children?: ReactNode }): ReactNode {
  const node = useRef<HostNode>(null);
  useImperativeHandle(props.ref, () => ({
    get hostNode() {
      return node.current;
    },
    async captureToFile(path) {
      if (!node.current) throw new Error("The view is not on the screen.");
      await files.write(path, await draw(node.current as unknown as HTMLElement));
      return true;
    },
  }));
  return <div {...elementProps({ ...props, ref: node }, "host-view")}>{props.children}</div>;
}

async function draw(element: HTMLElement): Promise<Blob> {
  // Loaded at the first capture, so views that are never captured don't need the library.
  const { domToBlob } = await import("modern-screenshot");
  // Addresses that couldn't be fetched. An image broken on screen too has a `naturalWidth` of 0
  // and doesn't stop the capture.
  const unreadable = new Set<string>();
  const picture = await domToBlob(element, {
    scale: window.devicePixelRatio,
    fetch: {
      placeholderImage: (image) => {
        unreadable.add((image as HTMLImageElement).src);
        return "";
      },
    },
  });
  // browsers may show another server's picture but not copy it, and a card without it would be incomplete
  const incomplete = [...element.querySelectorAll("img")].some(
    (image) => image.naturalWidth && unreadable.has(image.src),
  );
  if (incomplete || !picture) throw new Error("The view holds a picture that can't be copied.");
  return picture;
}
