/*
 * Lists the record fields whose text matches warning symptoms and asks the doctor whether to
 * change them. The record utility picks the fields, and the answer of the query dialog is handed
 * on as it is. Without a match no dialog opens.
 */
import { View } from "@host";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { MedicalRecord } from "@/data/medical-record/medical-record";
import { MedicalRecordUtils } from "@/data/medical-record/medical-record-utils";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** Asks about a record that describes symptoms of the novel coronavirus. */
export class MedicalRecordCheckDialog {
  /** `positive`: the doctor wants to change it. */
  static async show({
    medicalRecord,
  }: {
    medicalRecord?: MedicalRecord | undefined;
  }): Promise<DialogIndex | undefined> {
    const fields = MedicalRecordUtils.fieldsWithWarnSymptoms(medicalRecord);
    // No match gives the same answer as the button for ignoring, so a caller only has to compare
    // with `positive`.
    if (fields.length === 0) return DialogIndex.negative;
    const content = (
      <View style={{ flexShrink: 1 }}>
        <KivText style={[TextStyles.t16NT1, { marginBottom: Sizes.dp16 }]}>
          监测到病历中以下内容含有新冠肺炎典型症状描述，请确认是否修改
        </KivText>
        <KivScrollView>
          {fields.map(({ keyStr, text }) => (
            <View key={keyStr} style={{ flexDirection: "row", marginBottom: Sizes.dp12 }}>
              <KivText style={TextStyles.t14NT2}>{`${keyStr}：`}</KivText>
              <KivText style={[TextStyles.t14NT1, { flex: 1 }]}>{StringUtils.readable(text)}</KivText>
            </View>
          ))}
        </KivScrollView>
      </View>
    );
    // The third argument labels the `positive` button. The result may also be undefined, which
    // must not be taken for a wish to change the record.
    return showQueryDialog("病历中含新冠症状描述", content, "去修改", "忽略");
  }
}
