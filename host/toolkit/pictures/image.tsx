import { type CSSProperties, createElement, type ReactNode, type SyntheticEvent, useEffect, useState } from "react";
import { files, isStoredPath } from "../../modules/files/files";
import { elementProps } from "../element";
import type { ImageProps } from "../face";
import { pictureAddress } from "./picture-address";

/** A transparent pixel, since the browser draws a frame for an image without a picture. */
const BLANK = "data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==";

const fits = { cover: "cover", contain: "contain", stretch: "fill", center: "scale-down" } as const;

export function Image(props: ImageProps): ReactNode {
  const { src, resizeMode = "cover", tintColor, onLoad, onError } = props;
  const wanted = useAddress(src);
  const [missing, setMissing] = useState<string>();
  const address = wanted === missing ? undefined : wanted;
  const dom = elementProps(props, "host-image");

  const own: CSSProperties = { ...dom.style, objectFit: fits[resizeMode] };
  if (address && tintColor) Object.assign(own, tint(address, tintColor, fits[resizeMode]));

  return createElement("img", {
    ...dom,
    style: own,
    src: address ?? BLANK,
    alt: "",
    draggable: false,
    decoding: "async",
    onLoad: (event: SyntheticEvent<HTMLImageElement>) => {
      if (!address) return;
      const { naturalWidth, naturalHeight } = event.currentTarget;
      onLoad?.({ width: naturalWidth, height: naturalHeight });
    },
    onError: () => {
      setMissing(address);
      onError?.();
    },
  });
}

/** The address from which the browser loads the picture; undefined until a stored file has been opened. */
function useAddress(src: string | undefined): string | undefined {
  const stored = !!src && isStoredPath(src);
  const [opened, setOpened] = useState<{ src: string; address: string }>();
  useEffect(() => {
    if (!src || !stored) return;
    let current = true;
    // a deleted file gets an address that can't be loaded, so that it is handled like any missing picture
    files.address(src).then((address = "data:,") => current && setOpened({ src, address }));
    return () => {
      current = false;
    };
  }, [src, stored]);
  if (!src) return undefined;
  if (!stored) return pictureAddress(src);
  return opened?.src === src ? opened.address : undefined;
}

/** Draws the picture's shape in one colour: the picture is the mask, and its own pixels are moved out of sight. */
function tint(address: string, color: string, fit: string): CSSProperties {
  const size = fit === "fill" ? "100% 100%" : fit === "scale-down" ? "auto" : fit;
  const mask = `url(${JSON.stringify(address)}) center / ${size} no-repeat`;
  return { objectPosition: "-9999px 0", backgroundColor: color, mask, WebkitMask: mask };
}
