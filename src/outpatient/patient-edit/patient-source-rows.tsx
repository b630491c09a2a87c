/*
 * Draws the rows and placeholders of the dialog that asks for a patient's source. The components
 * keep no state: what is chosen, found or failed comes in as props, and taps go out through
 * callbacks. The customer list is built from the same row as the other choices and reuses the
 * waiting view while a search is loading.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { PositiveSelectView, RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { PatientSourceNode } from "@/user-center/clinic-settings-agent";
import type { PatientsFound } from "./patient-search";
import { hasSubType } from "./patient-source-type-select-dialog-bloc";

interface RowProps {
  text: string;
  /** explains the text */
  detail?: string;
  isChosen?: boolean;
  onClick: () => void;
}

/** A kind of source. Its persons or choices are shown beside it. */
export function SourceTypeRow({ type, isChosen, onClick }: Omit<RowProps, "text"> & { type: PatientSourceNode }) {
  // The arrow follows `hasSubType`, the same test by which the bloc decides what a tap does. A
  // type with an arrow opens its choices, one without it closes the dialog at once. The two must
  // keep agreeing, or the arrow would mislead.
  return (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenterSpaceBetween,
        minHeight: Sizes.listItemHeight,
        paddingLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.dp12,
        backgroundColor: isChosen ? Colors.mainColor_08 : undefined,
      }}
      onClick={onClick}
    >
      <KivText style={isChosen ? TextStyles.t14MM : TextStyles.t14NT1}>{type.name}</KivText>
      {hasSubType(type) && <RightArrowView />}
    </KivView>
  );
}

/** A person or choice of a source, such as the doctor who recommended the clinic. */
export function SourceRow({ text, detail, isChosen, onClick }: RowProps): ReactNode {
  // The text column may shrink, so that a long name or detail gives way to the tick instead of
  // pushing it out of the row.
  return (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenterSpaceBetween,
        ...KIVStyles.bottomLine,
        minHeight: Sizes.listItemHeight,
        marginLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp6,
      }}
      onClick={onClick}
    >
      <View style={{ flexShrink: 1 }}>
        <KivText style={isChosen ? TextStyles.t16NM : TextStyles.t16NT1}>{text}</KivText>
        {detail && <KivText style={TextStyles.t14NT3}>{detail}</KivText>}
      </View>
      {isChosen && <PositiveSelectView size={Sizes.dp16} />}
    </KivView>
  );
}

/** The customers whom a search has found. */
export function CustomerRows({
  found: { loading, loadError, noData, detailData },
  onChoose,
}: {
  found: PatientsFound;
  onChoose: (customer: { id: string; name: string }) => void;
}): ReactNode {
  // Loading is checked first, because the customers of the former search stay in `detailData`
  // until the new reply comes and must not be offered meanwhile.
  if (loading) return <Waiting />;
  // An error goes before "nobody found". If neither applies, as before the first search, the
  // message is false and an empty list is shown.
  const message = loadError ? errorSummary(loadError) : noData && "没有找到";
  if (message)
    return <KivText style={[TextStyles.t14NT3, { textAlign: "center", margin: Sizes.dp24 }]}>{message}</KivText>;
  // The number is masked for everybody here, without asking for rights. Age and number only help
  // to tell customers of the same name apart; the answer carries just id and name.
  return (
    <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
      {detailData.map(({ id = "", name = "", age, mobile }) => (
        <SourceRow
          key={id}
          text={name}
          detail={[age?.displayAge, PatientInfoMethod.encryptThePhoneNumber(mobile)].filter(Boolean).join("，")}
          onClick={() => onChoose({ id, name })}
        />
      ))}
    </KivScrollView>
  );
}

/** Shown instead of content that is loading or couldn't be loaded. */
export function Waiting({ error, onRetry }: { error?: unknown; onRetry?: () => void }): ReactNode {
  // Only the error state reacts to a tap, so a load that is still running can't be started again
  // from here. The spinner has no text, hence the label for screen readers; with an error the
  // visible texts say enough.
  return (
    <KivView
      accessibilityLabel={error ? undefined : "加载中"}
      style={{ ...KIVStyles.centerChild, flex: 1, gap: Sizes.dp8 }}
      onClick={error ? onRetry : undefined}
    >
      {error ? (
        <>
          <KivText style={TextStyles.t14NT3}>{errorSummary(error)}</KivText>
          <KivText style={TextStyles.t14NM}>点击刷新</KivText>
        </>
      ) : (
        <LoadingView size={Sizes.dp24} color={Colors.mainColor} />
      )}
    </KivView>
  );
}
