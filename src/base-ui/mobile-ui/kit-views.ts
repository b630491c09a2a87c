// What the package has in common with the UI kit, under the package's names.
export { QRView as KivQrCode } from "../host-views/qr-view";
export { KivCollapse as KivMobileCollapse } from "../panel/kiv-collapse";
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
export { KIVEmptyView as KivContentEmpty, KivEmptyItemView } from "../views/empty-view";
export { GridView as KivGrid } from "../views/grid-view";
export { KivText as KivMobileText } from "../views/kiv-text";
export { SizedBox as KivSizedBox } from "../views/layout";
