import { View } from "@host";
import type { ReactNode } from "react";
import { BasePage } from "@/base-ui/pages/base-page";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { AccordionList } from "./ui-gallery/accordion-list";

/** The gallery of the UI kit, for whoever judges its look. */
export class AppUIPage extends BasePage {
  override getAppBarTitle(): string {
    return "App UI";
  }

  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        <KivScrollView style={{ flex: 1, paddingHorizontal: Sizes.dp16 }}>
          <AccordionList />
        </KivScrollView>
      </View>
    );
  }
}
