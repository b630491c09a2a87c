import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** The head of a panel that edits a usage. */
export const PanelTitle = ({ title, onFinish }: { title: string; onFinish: () => void }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, height: Sizes.dp52, paddingLeft: Sizes.dp16 }}>
    <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]} numberOfLines={1}>
      {title}
    </KivText>
    <KivView style={{ padding: Sizes.dp16 }} onClick={onFinish}>
      <KivText style={TextStyles.t16NM}>完成</KivText>
    </KivView>
  </View>
);
