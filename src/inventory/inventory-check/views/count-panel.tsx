/*
 * Provides the frame for counting panels and the texts that describe a counted line. A panel is
 * opened with `showCountPanel`, and its content is wrapped in `CountPanel`, which adds the title,
 * the scroll area and the button to save. The frame doesn't close itself: `onConfirm` has to check
 * the input and pop the result. The texts are also used by the list of a check, so a line reads
 * the same there and in a panel.
 */
import { View } from "@host";
import type { ReactElement, ReactNode } from "react";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { kindText } from "@/data/goods/goods-texts";
import { OptionPanel } from "@/inventory/inventory-goods/options/option-panel";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { type CheckTaskGoodItem, SymbolSign } from "../data/check-task-good-item";

/** Shows a panel for counting. Returns undefined if it is closed without its button. */
export const showCountPanel = <Result,>(panel: ReactElement): Promise<Result | undefined> =>
  showBottomPanel<Result>(panel, { topMaskHeight: pxToDp(120) });

interface FrameProps {
  goods: GoodsInfo | undefined;
  onConfirm: () => void;
  children: ReactNode;
}

export function CountPanel({ goods, onConfirm, children }: FrameProps): ReactNode {
  // The kind and the manufacturer are joined only if present, so no stray comma appears when one
  // is missing.
  const kind = goods && kindText(goods);
  return (
    <OptionPanel title={goods?.displayName ?? ""}>
      <KivScrollView style={{ flex: 1 }}>
        <View style={KIVStyles.listHorizontalPadding}>
          <KivText style={[TextStyles.t14NT3, { paddingTop: Sizes.dp12 }]}>
            {[kind, goods?.manufacturer].filter(Boolean).join("，")}
          </KivText>
          {children}
        </View>
      </KivScrollView>
      <ToolBar hideWhenKeyboardShow={false}>
        <ToolBarButtonStyle1 text="保存" onClick={onConfirm} />
      </ToolBar>
    </OptionPanel>
  );
}

/**
 * A batch number comes first. With only an id it is a batch without a number, and with neither the
 * line stands for the goods without a particular batch.
 */
export const batchName = ({ batchId, batchNo }: CheckTaskGoodItem): string =>
  batchNo ? `批号${batchNo}` : batchId ? "无批号" : "不指定批次";

export function changeNote(line: CheckTaskGoodItem): string {
  // Callers rely on the empty text to show their own wording for lines that aren't counted.
  if (!line.isCounted) return "";
  const { sign } = line.stockChangeMessage;
  // Every sign other than `nolossNogain` and `add` reads as a loss.
  return sign === SymbolSign.nolossNogain
    ? "无盈亏"
    : `${sign === SymbolSign.add ? "盘盈" : "盘亏"} ${line.stockChangeDisplay}`;
}

export const countRow = () => ({
  ...KIVStyles.rowAlignCenter,
  ...KIVStyles.bottomLine,
  gap: Sizes.dp8,
  paddingVertical: Sizes.dp10,
});
