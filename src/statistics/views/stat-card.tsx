import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { KivCardHeader } from "@/base-ui/panel/kiv-card-header";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A card of a report. While it loads, the earlier content is shown faintly; an error replaces it. */
export const StatCard = ({
  title,
  tools,
  loading = false,
  error,
  onRetry,
  children,
}: {
  title: string;
  tools?: ReactNode;
  loading?: boolean | undefined;
  error?: unknown;
  onRetry?: (() => void) | undefined;
  children: ReactNode;
}): ReactNode => (
  <View style={{ backgroundColor: Colors.white, borderRadius: Sizes.dp6, paddingHorizontal: Sizes.dp12 }}>
    <KivCardHeader title={title}>
      {loading && <LoadingView size={Sizes.dp16} color={Colors.P1} />}
      {tools}
    </KivCardHeader>
    {error ? (
      <KivView style={{ ...KIVStyles.centerChild, paddingVertical: Sizes.dp32, gap: Sizes.dp8 }} onClick={onRetry}>
        <KivText style={[TextStyles.t14NT2, { textAlign: "center" }]}>{errorSummary(error)}</KivText>
        <KivText style={TextStyles.t14NM}>点击重试</KivText>
      </KivView>
    ) : (
      <View style={{ opacity: loading ? 0.4 : 1 }}>{children}</View>
    )}
  </View>
);

/** Shown in a card without content. */
export const NothingInCard = ({ tips = "暂无数据" }: { tips?: string }): ReactNode => (
  <View style={{ ...KIVStyles.centerChild, paddingVertical: Sizes.dp32 }}>
    <KivText style={TextStyles.t14NT3}>{tips}</KivText>
  </View>
);

/** A link in the title row of a card, to a page with more details. */
export const CardLink = ({ text, onClick }: { text: string; onClick: () => void }): ReactNode => (
  <KivView style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, paddingLeft: Sizes.dp12 }} onClick={onClick}>
    <KivText style={TextStyles.t14NM}>{text}</KivText>
    <RightArrowView color={Colors.mainColor} />
  </KivView>
);

/** A note at the bottom of a card that explains its figures. */
export const CardNote = ({ text }: { text: string }): ReactNode =>
  text ? <KivText style={[TextStyles.t12NT3, { paddingBottom: Sizes.dp12 }]}>{text}</KivText> : null;
