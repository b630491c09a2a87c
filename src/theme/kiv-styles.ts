/*
 * Collects layout styles, borders and helpers for combining styles and colours. Entries with a
 * colour build a new object at each access, while the others are fixed when the module loads. So
 * read the coloured ones while rendering, and don't copy the whole object with a spread, which
 * would keep the colours of that moment.
 */
import type { Style, StyleProp } from "@host";
import { AppInfo } from "@/base-business/app-info";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { Version } from "@/base-ui/utils/version";
import { Colors } from "./colors";
import { Sizes } from "./sizes";

/**
 * One object behind two names in `KIVStyles`, so it must not be changed in place.
 */
const absoluteFill: Style = { position: "absolute", left: 0, top: 0, right: 0, bottom: 0 };

/** Getters where a style has a colour, so that it follows a theme switch. */
export const KIVStyles = {
  rowAlignCenter: { flexDirection: "row", alignItems: "center" },
  rowAlignCenterSpaceBetween: { flexDirection: "row", alignItems: "center", justifyContent: "space-between" },
  centerChild: { alignItems: "center", justifyContent: "center" },
  flex1: { flex: 1 },
  absoluteFill,
  absoluteFillObject: absoluteFill,
  listHorizontalPadding: { paddingHorizontal: Sizes.listHorizontalMargin },
  listHorizontalMargin: { marginHorizontal: Sizes.listHorizontalMargin },
  dialogBaseTopRadius: { borderTopLeftRadius: Sizes.dp12, borderTopRightRadius: Sizes.dp12 },

  get bottomLine(): Style {
    return { borderBottomWidth: Sizes.dpHalf, borderColor: Colors.dividerLineColor };
  },
  get topLine(): Style {
    return { borderTopWidth: Sizes.dpHalf, borderColor: Colors.dividerLineColor };
  },
  get halfDPBorder(): Style {
    return { borderWidth: Sizes.dpHalf, borderColor: Colors.dividerLineColor };
  },
  get halfDPActiveBorder(): Style {
    return { borderWidth: Sizes.dpHalf, borderColor: Colors.mainColor };
  },
  get errorBorder(): Style {
    return { borderWidth: Sizes.dp1, borderColor: Colors.errorBorder };
  },
  // `this` is `KIVStyles`, so the radius has a single source.
  get panelTopStyle(): Style {
    return { ...this.dialogBaseTopRadius, backgroundColor: Colors.white };
  },
} satisfies Record<string, Style>;

export class KIVStyleSheet {
  /**
   * Returns the same object; its use is that the compiler checks each entry as a `Style` and keeps
   * the names.
   */
  static create<T extends Record<string, Style>>(styles: T): T {
    return styles;
  }
}

/** Merges a style, or a list of them at any depth, into one; later entries win. */
export function flattenStyles(style: StyleProp): Style | undefined {
  if (!style) return undefined;
  // A single style is returned itself, not a copy, so don't modify the result. Empty entries of a
  // list become undefined, which `Object.assign` skips.
  return Array.isArray(style) ? Object.assign({}, ...style.map(flattenStyles)) : style;
}

/** Blends "#rrggbb" toward white: 0 keeps the colour, 1 gives white. */
export function hexa2hex<T extends string | undefined>(hex: T, alpha: number): T {
  if (!hex) return hex;
  // Each position is the start of a two-digit channel after the "#". With an alpha of 0.5,
  // "#ff0000" becomes "#ff8080": ff stays 255, and 0 becomes 127.5, rounded to 128. The padding
  // keeps small values at two digits, such as "05".
  const channels = [1, 3, 5].map((position) => {
    const value = Number.parseInt(hex.slice(position, position + 2), 16);
    return Math.round(value * (1 - alpha) + 255 * alpha)
      .toString(16)
      .padStart(2, "0");
  });
  return `#${channels.join("")}` as T;
}

const firstAndroidHostWithShadows = new Version("2.4.0");

/** Hosts that can't draw shadows get a thin border instead, or nothing with `hideInAndroid`. */
export function createShadowStyle(style: StyleProp, hideInAndroid = false): Style | undefined {
  // The version given above counts as able to draw shadows, as the comparison includes equality.
  // iOS gets the style whatever its version.
  const hostDrawsShadows = new Version(AppInfo.appVersion).compareTo(firstAndroidHostWithShadows) >= 0;
  if (DeviceUtils.isIOS() || hostDrawsShadows) return flattenStyles(style);
  if (hideInAndroid) return {};
  // Of the given style only the shadow's colour is kept, as the colour of the border.
  return { ...KIVStyles.halfDPBorder, borderColor: flattenStyles(style)?.shadowColor ?? Colors.dividerLineColor };
}
