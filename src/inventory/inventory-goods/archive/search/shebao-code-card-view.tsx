/*
 * Draws one catalogue entry as a pressable card: the medicine's name with up to two tags, the
 * spec, then labelled rows for maker, codes, price limit and restriction. It keeps no state, so
 * the parent passes the entry, decides whether it is selected and gets the press through onClick.
 * The rows always come in the same order and stay in place when a value is absent.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { KivText } from "@/base-ui/views/kiv-text";
import { StatusTag } from "@/base-ui/views/status-mark";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { feeGradeText, type SheBaoCodeSearchGoodsListItem } from "../data/shebao-codes";

interface Props {
  sheBaoCardInfo: SheBaoCodeSearchGoodsListItem;
  /**
   * Only colours depend on this: the border keeps its width and turns transparent when unselected,
   * so choosing a card doesn't shift its layout.
   */
  selected?: boolean;
  /**
   * Spread last into the card's own style, so it can override the padding, border or background as
   * well as add margins.
   */
  style?: Style;
  onClick: () => void;
}

/** An entry of the insurance's catalogue. */
export function SheBaoCodeCardView({ sheBaoCardInfo: entry, selected, style, onClick }: Props): ReactNode {
  // An empty grade leaves the tag out.
  const grade = feeGradeText(entry.medicalFeeGrade);
  return (
    <KivButton
      pressColor={Colors.sheBaoCardOnTouch_bg}
      onClick={() => onClick()}
      style={{
        alignItems: "stretch",
        gap: Sizes.dp2,
        padding: Sizes.dp12,
        borderRadius: Sizes.dp6,
        borderWidth: Sizes.dp1,
        borderColor: selected ? Colors.theme2 : Colors.transparent,
        backgroundColor: selected ? Colors.theme2Mask8 : Colors.bg1,
        ...style,
      }}
    >
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
        <KivText style={[TextStyles.t16MT1, { flexShrink: 1 }]}>{entry.medicineCadn}</KivText>
        {!!grade && <StatusTag text={grade} color={Colors.B2} />}
        {!!entry.covidDictFlag && <StatusTag text="新冠" color={Colors.Y2} />}
      </View>
      <KivText style={TextStyles.t14NT2}>{entry.spec}</KivText>
      <Fact label="厂家" text={entry.manufacturer} />
      <Fact label="国家码" text={entry.shebaoCode} />
      <Fact label="本位码" text={entry.standardCode} />
      <Fact label="准字" text={entry.approvalCode} />
      <Fact label="限价" text={String(entry.priceLimit ?? "-")} />
      <Fact label="限制" text={entry.restriction ?? "-"} />
    </KivButton>
  );
}

/**
 * The fixed label width lines up the values of successive rows, and a long value is cut after two
 * lines. A missing price limit or restriction arrives as "-", while a limit of 0 still reads "0";
 * the other texts may be undefined and leave the value blank.
 */
const Fact = ({ label, text }: { label: string; text: string | undefined }): ReactNode => (
  <View style={{ flexDirection: "row" }}>
    <KivText style={[TextStyles.t14NT3, { width: Sizes.dp52 }]}>{label}</KivText>
    <KivText style={[TextStyles.t14NT1, { flex: 1 }]} numberOfLines={2}>
      {text}
    </KivText>
  </View>
);
