import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { LongFormPage } from "./long-form-page";
import { LongListPage } from "./long-list-page";
import { Opener, Sample } from "./sample";

/** Pages with large amounts of data, which `npm run bench` measures. */
export const LongPagesSection = (): ReactNode => (
  <Sample label="示例页">
    <Opener text="长列表" open={() => KIVNavigator.navigateToPage(<LongListPage />)} />
    <Opener text="长表单" open={() => KIVNavigator.navigateToPage(<LongFormPage />)} />
  </Sample>
);
