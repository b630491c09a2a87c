/*
 * Looks up diseases for a typed word and draws a result as a row to tap. The request is sent 200
 * ms after subscribing, so unsubscribing sooner, as when the word changes, sends none. A response
 * without diagnoses gives an empty list, while a failed request reaches the subscriber as an
 * error.
 */
import type { ReactNode } from "react";
import { map, type Observable, switchMap, timer } from "rxjs";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { DiagnosisInfo } from "@/data/medical-record/record-parts";
import { ShebaoAgent } from "@/data/shebao/shebao-agent";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** The insurance's diseases for a word, asked for once the typing has paused. */
export const searchDiseases = (word: string): Observable<DiagnosisInfo[]> =>
  timer(200).pipe(
    switchMap(() => ShebaoAgent.getDiseasesSearchList(word)),
    map((rsp) => rsp?.diagnosisInfos ?? []),
  );

export const DiseaseRow = ({ name, onClick }: { name: string; onClick: () => void }): ReactNode => (
  <KivView
    style={{ ...KIVStyles.bottomLine, justifyContent: "center", minHeight: Sizes.dp48, marginLeft: Sizes.dp16 }}
    onClick={onClick}
  >
    <KivText style={TextStyles.t16NT1} numberOfLines={2}>
      {name}
    </KivText>
  </KivView>
);
