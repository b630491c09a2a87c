/*
 * Draws the card for one described effect, with its tools, texts and photos. It keeps no state:
 * everything is read from the bloc's current state, and taps go back as requests with the group
 * itself, by which the bloc finds it.
 */
import type { ReactNode } from "react";
import { CardTool, CardTools, SheetCard } from "@/base-ui/panel/sheet-card";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivView } from "@/base-ui/views/kiv-view";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { ExecuteEffectGroup } from "../data/execute-records";
import type { ExecuteEffectBloc } from "./execute-effect-bloc";
import { type EffectText, effectTitles } from "./form-events";

/** The fields for one effect. */
export function ExecuteEffectGroupView({
  bloc,
  group,
}: {
  bloc: ExecuteEffectBloc;
  group: ExecuteEffectGroup;
}): ReactNode {
  // uploadingGroups lists a group once for each photo on its way, so the number of matches is the
  // number of placeholders: [A, B, A] gives two for A.
  const { executeEffectGroups: groups, uploadingGroups } = bloc.currentState;
  // Decides both on the delete tool and on the number in the title, so the only group can't be
  // deleted here.
  const hasOthers = groups.length > 1;
  const tools = (
    <CardTools>
      <KivView
        airTestKey="复制执行历史"
        style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp40 }}
        onClick={() => bloc.requestCopyExecuteEffectGroup(group)}
      >
        <AssetImageView name="b-copy-line" ignoreTheme={false} style={{ width: Sizes.dp20, height: Sizes.dp20 }} />
      </KivView>
      {hasOthers && (
        <CardTool icon="trash" label="删除记录" onClick={() => bloc.requestDeleteExecuteEffectGroup(group)} />
      )}
    </CardTools>
  );
  // The number is the group's position plus one, so it moves up when an earlier group is deleted.
  // The texts follow the order of the keys in effectTitles.
  return (
    <SheetCard title={`治疗记录${hasOthers ? KIVUtils.toChineseNum(groups.indexOf(group) + 1) : ""}`} tools={tools}>
      {(Object.keys(effectTitles) as EffectText[]).map((field) => (
        <MedicalRecordItem
          key={field}
          title={effectTitles[field]}
          content={group[field]}
          onClick={() => bloc.requestModifyEffectText(group, field)}
        />
      ))}
      <MedicalRecordItem
        title="附件"
        contentView={
          <ImageUpdateView
            ableUpdate
            imageList={group.attachments}
            uploadingCount={uploadingGroups.filter((other) => other === group).length}
            imageSize={pxToDp(46)}
            onUpdate={() => bloc.requestUploadImage(group)}
            onDelete={(index) => bloc.requestDeleteImage(group, index)}
          />
        }
      />
    </SheetCard>
  );
}
