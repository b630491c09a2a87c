/*
 * Shows the files of an answer in two groups: pictures in a view that can add and delete them, and
 * below it the remaining files as chips with their names. It holds no state; changes are reported
 * through `onUpdate` and `onDelete`, and the caller passes in the new list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Toast } from "@/base-ui/toast/toast";
import { FileType } from "@/base-ui/utils/file-types";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { Sizes } from "@/theme/sizes";
import type { QuestionSheetFile } from "../data/question-sheet/question-sheet-records";
import { QuestionSheetChip } from "../invoice/page/medical-record-group";

interface FileUpdateViewProps {
  /**
   * The `url` is the React key of files that aren't pictures, so it should differ among them.
   */
  fileList: readonly QuestionSheetFile[];
  /** Whether pictures can be added and deleted. */
  ableUpdate: boolean;
  previewSize: number;
  onUpdate: () => void;
  onDelete: (file: QuestionSheetFile) => void;
}

const refuse = () => void Toast.show("暂时不支持查看文件", { warning: true });

/** The files of an answer. Files other than pictures come from other clients: they are only listed by name. */
export function FileUpdateView({
  fileList,
  ableUpdate,
  previewSize,
  onUpdate,
  onDelete,
}: FileUpdateViewProps): ReactNode {
  // The picture view reports a deletion by its position in this list, not in `fileList`. With a
  // PDF followed by pictures a and b, index 0 means a.
  const pictures = fileList.filter(({ fileType }) => fileType === FileType.image);
  // Whatever isn't in `pictures` lands here, including a file without a type, so no file is
  // dropped.
  const others = fileList.filter((file) => !pictures.includes(file));
  return (
    <View style={{ gap: Sizes.dp8 }}>
      <ImageUpdateView
        imageList={pictures}
        ableUpdate={ableUpdate}
        imageSize={previewSize}
        onUpdate={onUpdate}
        onDelete={(index) => onDelete(pictures[index]!)}
      />
      {others.map(({ url, fileName }) => (
        <QuestionSheetChip key={url} name={fileName} onClick={refuse} />
      ))}
    </View>
  );
}
