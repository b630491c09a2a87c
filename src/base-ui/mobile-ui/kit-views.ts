// Views of the UI kit under the names of this package.
export {
  RadioBox as KivRadioBox,
  RadioButtonGroup as KivRadioButtonGroup,
  TickSelectedBox as MobileTickSelectedBox,
} from "../settings/radio-box";
export {
  DividerLine as KivDivider,
  GradualChangeDividerLine as MobileGradualChangeDividerLine,
  GroupDivider as MobileGroupDivider,
} from "../views/dividers";
export { GridView as KivGrid } from "../views/grid-view";
export { KivText as KivMobileText } from "../views/kiv-text";
export { SizedBox as KivSizedBox } from "../views/layout";
