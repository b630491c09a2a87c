import { View } from "@host";
import type { ReactNode } from "react";
import { environment } from "@/base-business/environment";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivFoldText } from "./kiv-fold-text";
import { mainPath, type NetworkLogEntry } from "./network-log";

const foldedLines = 12;
/** Longer texts are cut, because their layout would block the page. */
const longestText = 20_000;

function textOf(value: unknown): string {
  const text = JSON.stringify(value, null, 2) ?? "";
  const rest = text.length - longestText;
  return rest > 0 ? `${text.slice(0, longestText)}\n…（还有${rest}个字符）` : text;
}

const isEmpty = (value: unknown) => value === undefined || JSON.stringify(value) === "{}";

const Detail = ({ title, value }: { title: string; value: unknown }): ReactNode =>
  !isEmpty(value) && (
    <View style={{ marginTop: Sizes.dp8 }}>
      <KivText style={TextStyles.t12NT3}>{title}</KivText>
      <KivFoldText style={TextStyles.t12NT1} lineHeight={Sizes.dp16} numberOfLines={foldedLines}>
        {textOf(value)}
      </KivFoldText>
    </View>
  );

interface NetworkLogRowProps {
  entry: NetworkLogEntry;
  isOpen: boolean;
  onClick: () => void;
}

export const NetworkLogRow = ({ entry, isOpen, onClick }: NetworkLogRowProps): ReactNode => (
  <View style={{ ...KIVStyles.bottomLine, marginLeft: Sizes.listHorizontalMargin, paddingBottom: Sizes.dp12 }}>
    <KivView
      onClick={onClick}
      style={{
        ...KIVStyles.rowAlignCenter,
        gap: Sizes.dp8,
        paddingTop: Sizes.dp12,
        paddingRight: Sizes.listHorizontalMargin,
      }}
    >
      <KivText style={[TextStyles.t12NT3, { width: Sizes.dp48 }]}>{entry.methods}</KivText>
      <KivText style={[TextStyles.t14NT1, { flex: 1 }]}>
        {mainPath(entry, environment.serverHostName) ?? entry.path}
      </KivText>
      <StatusTag text={entry.statusNum} color={entry.status ? Colors.T2 : Colors.R2} />
    </KivView>
    {isOpen && (
      <View style={{ paddingRight: Sizes.listHorizontalMargin }}>
        <Detail title="参数" value={entry.params} />
        <Detail title="请求" value={entry.body} />
        <Detail title="返回" value={entry.response} />
      </View>
    )}
  </View>
);
