import type { ReactNode } from "react";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";

/** Shown until something has been added in an editor of orders. */
export const EmptyEditor = (): ReactNode => (
  <KivEmptyItemView
    tips="请输入要添加的项目名称"
    style={{ paddingTop: Sizes.dp48, backgroundColor: Colors.transparent }}
  />
);
