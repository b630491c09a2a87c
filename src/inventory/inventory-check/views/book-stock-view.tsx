/*
 * Shows the recorded stock of a line and marks it if that stock has moved since the count. Only a
 * marked line reacts to a tap, which leads to a message with the old stock, the new stock and the
 * difference. An open keyboard is put away before the message appears. The time allowed for this
 * is exported, because the count inputs wait just as long before they move the focus.
 */
import type { ReactNode } from "react";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { CheckTaskGoodItem } from "../data/check-task-good-item";
import { warn } from "../utils/count-steps";

/** the time in which a keyboard appears or disappears */
export const settleMs = 200;

function showTip({ draftLastStockDisplay, beforeStockDisplay, draftStockChangeDisplay }: CheckTaskGoodItem): void {
  const tell = () =>
    warn(`较上次保存草稿数量变化：${draftLastStockDisplay}→${beforeStockDisplay}(${draftStockChangeDisplay})`);
  // Has to be read before the blur, because the delay below depends on whether an input had the
  // focus.
  const input = KivTextInput.focusInput;
  input?.blur();
  // Without a focused input there is no keyboard to wait for, so the message comes with the next
  // timer run.
  setTimeout(tell, input ? settleMs : 0);
}

/** The recorded stock of a line, with a warning if it has changed since the count. */
export function BookStockView({ line }: { line: CheckTaskGoodItem }): ReactNode {
  const hasMoved = line.isDraftStockChange;
  return (
    <KivView
      airTestKey={hasMoved ? "账面库存已变化" : undefined}
      style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4 }}
      onClick={hasMoved ? () => showTip(line) : undefined}
    >
      {hasMoved && <TouchArea width={Sizes.dp96} height={Sizes.dp20} />}
      <KivText style={hasMoved ? TextStyles.t14NY1 : TextStyles.t14NT2}>
        {`账面库存：${line.beforeStockDisplay}`}
        {!!line.reservedDisplay && `\n锁定${line.reservedDisplay}`}
      </KivText>
      {hasMoved && <AssetImageView name="inventory_alarm" style={{ width: Sizes.dp14, height: Sizes.dp14 }} />}
    </KivView>
  );
}
