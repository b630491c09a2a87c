/*
 * Offers a text field for the storage condition, with chips below it that add usual conditions to
 * the text. The field itself holds the current text; chips and the confirm button reach it through
 * a ref, so the component needs no state of its own. Confirming pops the trimmed text.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { DividerLine } from "@/base-ui/views/dividers";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KivIntelligenceChip } from "@/base-ui/widgets/kiv-intelligence-chip";
import { Sizes } from "@/theme/sizes";
import { OptionPanel } from "./option-panel";

const conditionNames = ["常温", "阴凉", "冷藏", "冷冻", "避光", "密封", "凉暗", "干燥", "遮光", "密闭"];
const maxLength = 500;

/** Adds a storage condition to a text, unless it already contains it. */
export function withCondition(text: string, name: string): string {
  // Conditions are separated by the full-width comma, and empty parts are dropped. 常温，避光 with 冷藏
  // becomes 常温，避光，冷藏, while 避光 leaves that text unchanged. Only whole parts count as equal, so a
  // condition inside a longer phrase is added again.
  const conditions = text.split("，").filter(Boolean);
  return conditions.includes(name) ? text : [...new Set([...conditions, name])].join("，");
}

interface Props {
  storage?: string | undefined;
}

/** Lets the user enter how a goods is to be stored, or combine usual conditions. */
export class InventoryStorageConditionDialog extends BaseComponent<Props> {
  private readonly input = createRef<KivTextInput>();

  static show(props: Props = {}): Promise<string | undefined> {
    return showBottomPanel(<InventoryStorageConditionDialog {...props} />, { topMaskHeight: Sizes.dp160 });
  }

  private add(name: string): void {
    const input = this.input.current;
    input?.blur();
    // The text is cut to the same 500 characters that the field allows, so a condition added near
    // the limit can lose its end.
    input?.setValue(withCondition(input.value, name).slice(0, maxLength));
  }

  /**
   * An emptied field is confirmed as an empty string, which differs from the undefined that stands
   * for no answer.
   */
  override render(): ReactNode {
    return (
      <OptionPanel title="存储条件">
        <KivTextInput
          ref={this.input}
          defaultValue={this.props.storage}
          placeholder="输入或选择存储条件"
          multiline
          maxLength={maxLength}
          enableDefaultToolBar
          style={{ height: Sizes.dp72, margin: Sizes.dp16 }}
        />
        <DividerLine />
        <KivScrollView style={{ flex: 1 }}>
          <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8, padding: Sizes.dp16 }}>
            {conditionNames.map((name) => (
              <KivIntelligenceChip key={name} text={name} type="symptom" onClick={() => this.add(name)} />
            ))}
          </View>
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({ onClick: () => KIVNavigator.pop(this.input.current?.value.trim()) })}
      </OptionPanel>
    );
  }
}
