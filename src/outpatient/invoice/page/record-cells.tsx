import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { ToothCross } from "@/base-ui/widgets/tooth/tooth-cross";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A text that can be marked as wrong, also inside another text. */
export const TextWithErrorHint = ({
  text,
  error,
  textStyle,
}: {
  text: string;
  error?: boolean | undefined;
  textStyle?: StyleProp;
}): ReactNode => <KivText style={[TextStyles.t14NT2, textStyle, error && { color: Colors.R2 }]}>{text}</KivText>;

interface DentistryItemProps {
  toothNos?: number[] | undefined;
  content: string;
  /** of a quadrant: the same in all rows of a record, so that their texts begin on one line */
  width?: number | undefined;
  onClick?: (() => void) | undefined;
  /** offers another row below this one */
  onAddMOre?: (() => void) | undefined;
}

/** A row of a dentist's record: the teeth, and what is said about them. */
export const DentistryMedicalRecordItem = (props: DentistryItemProps): ReactNode => {
  const { toothNos, content, width, onClick, onAddMOre } = props;
  return (
    <View>
      <KivView style={{ flexDirection: "row", gap: Sizes.dp8, paddingBottom: Sizes.dp12 }} onClick={onClick}>
        <ToothCross toothNos={toothNos} width={width} />
        <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{content}</KivText>
      </KivView>
      {onAddMOre && (
        <KivView
          airTestKey="再加一行"
          style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4, height: Sizes.dp32 }}
          onClick={onAddMOre}
        >
          <IconFontView name="add" size={Sizes.dp14} color={Colors.mainColor} />
          <KivText style={TextStyles.t14NM}>添加</KivText>
        </KivView>
      )}
    </View>
  );
};
