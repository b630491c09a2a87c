/*
 * Offers the icon views under the names of this package, and logs each call of the static
 * `dropDown()` before it returns the usual arrow.
 */
import type { ReactNode } from "react";
import { DropdownArrowView, IconFontView } from "../views/icon-font";
import { getLog } from "./settings";

export {
  DropdownArrowView as MobileDropdownArrowView,
  PositiveSelectView as MobilePositiveSelectView,
  RightArrowView as MobileRightArrowView,
  TreeDotView as MobileTreeDotView,
} from "../views/icon-font";

export class KivIconfont extends IconFontView {
  static override dropDown(): ReactNode {
    getLog().d("dropDown()");
    return <DropdownArrowView />;
  }
}
