/*
 * Shows the doctor which notifiable diseases were found among the diagnoses, in three groups by
 * class. The caller decides whether there is something to show; `show` builds the content and
 * resolves with the button that was pressed, or undefined.
 */
import { View } from "@host";
import { type DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { InfectiousDiseases } from "@/data/medical-record/record-parts";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** Reminds the doctor to report the notifiable diseases among the diagnoses. */
export class InfectiousDiseasesDetailDialog {
  static show({ classA, classB, classC }: InfectiousDiseases): Promise<DialogIndex | undefined> {
    // A class without diseases joins to an empty text, and the filter below leaves its row out.
    // With two diseases in 乙类 and none elsewhere, one row is shown, its names separated by "、".
    const classes = [
      { title: "甲类传染病", names: classA.join("、") },
      { title: "乙类传染病", names: classB.join("、") },
      { title: "丙类传染病", names: classC.join("、") },
    ];
    // The reminder stands outside the scroll view, so it stays visible while a long list of names
    // is scrolled.
    const content = (
      <View style={{ flexShrink: 1 }}>
        <KivText style={[TextStyles.t16NT1, { marginBottom: Sizes.dp4 }]}>
          监测到诊断中含有传染病，确诊后请及时完成传染病上报
        </KivText>
        <KivScrollView>
          {classes
            .filter(({ names }) => names)
            .map(({ title, names }) => (
              <View key={title} style={{ flexDirection: "row", marginTop: Sizes.dp12 }}>
                <KivText style={TextStyles.t14NT2}>{`${title}：`}</KivText>
                <KivText style={[TextStyles.t14NT1, { flex: 1 }]}>{names}</KivText>
              </View>
            ))}
        </KivScrollView>
      </View>
    );
    return showQueryDialog("诊断中包含传染病", content, "确定", "");
  }
}
