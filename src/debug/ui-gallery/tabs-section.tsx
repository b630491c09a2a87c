/*
 * Shows three tabs, with a number as badge, with no badge and with a badge without a number, each
 * over a page with centred text.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

const page = (text: string) => (
  <View style={{ ...KIVStyles.centerChild, flex: 1 }}>
    <KivText style={TextStyles.t14NT3}>{text}</KivText>
  </View>
);

/**
 * The pages have flex 1 and no height of their own, so it is fixed here. The negative margins
 * widen the tabs by dp16 on both sides.
 */
export const TabsSection = (): ReactNode => (
  <View style={{ height: Sizes.dp160, marginHorizontal: -Sizes.dp16 }}>
    <Tabs>
      <Tab title="待发药" badge={3}>
        {page("3张待发药的处方")}
      </Tab>
      <Tab title="已发药">{page("今天发了12张处方")}</Tab>
      <Tab title="已退药" badge>
        {page("有新的退药")}
      </Tab>
    </Tabs>
  </View>
);
