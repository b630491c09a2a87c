/*
 * Shows the recorded effect of a treatment as titled texts and pictures, with optional dividing
 * lines. `EffectGroupView` passes its fields on unchecked, and the text and image helpers leave
 * out whatever is empty, so a sparse record takes little room. `RecordText` is also used on its
 * own for other titled lines of a record.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { DividerLine } from "@/base-ui/views/dividers";
import { KivText } from "@/base-ui/views/kiv-text";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ExecuteAttachmentItem, ExecuteEffectGroup } from "../data/execute-records";

/** A text with its title; nothing if the text is empty. */
export const RecordText = ({ title, content }: { title: string; content?: string | undefined }): ReactNode =>
  !!content && (
    <View style={{ flexDirection: "row", paddingVertical: Sizes.dp2 }}>
      <KivText style={TextStyles.t14NT2}>{`${title}：`}</KivText>
      <KivText style={[TextStyles.t14NT1, { flex: 1 }]}>{content}</KivText>
    </View>
  );

/**
 * `!!` matters here: a bare length of 0 would be rendered as a number instead of nothing. The
 * pictures are shown without the button for adding more.
 */
const RecordImages = ({ title, images }: { title: string; images?: ExecuteAttachmentItem[] | undefined }): ReactNode =>
  !!images?.length && (
    <View style={{ ...KIVStyles.rowAlignCenter, paddingVertical: Sizes.dp4 }}>
      <KivText style={TextStyles.t14NT2}>{`${title}：`}</KivText>
      <View style={{ flex: 1 }}>
        <ImageUpdateView imageList={images} imageSize={Sizes.dp60} showAddIcon={false} />
      </View>
    </View>
  );

interface EffectGroupProps {
  group: ExecuteEffectGroup;
  /**
   * Off unless asked for, while the bottom line is on by default. A list that wants a line before
   * each group has to set both, or neighbouring groups would be parted by two lines.
   */
  showTopLine?: boolean | undefined;
  showBottomLine?: boolean | undefined;
}

/** The effect of a treatment. */
export const EffectGroupView = ({ group, showTopLine, showBottomLine = true }: EffectGroupProps): ReactNode => (
  <View>
    {showTopLine && <DividerLine lineMargin={Sizes.dp8} />}
    <RecordText title="方法" content={group.treatmentMethod} />
    <RecordText title="部位" content={group.treatmentSite} />
    <RecordText title="反应" content={group.treatmentResponse} />
    <RecordText title="病因" content={group.etiologyPathogenesis} />
    <RecordText title="结果" content={group.treatmentResult} />
    <RecordImages title="附件" images={group.attachments} />
    {showBottomLine && <DividerLine lineMargin={Sizes.dp8} />}
  </View>
);
