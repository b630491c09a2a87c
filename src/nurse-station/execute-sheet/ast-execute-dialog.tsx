/*
 * Shows a bottom sheet for entering or correcting the result of a skin test. The two fields start
 * from the item's stored result or from defaults, change as the nurse taps and types, and are
 * handed back through `KIVNavigator.pop` as the answer of `show`. Nothing is stored here; that is
 * left to the caller.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { ExecuteListItemView } from "../effects/execute-list-item-view";

export interface AstExecuteDialogResult {
  /** 阴性 or 阳性 */
  result: string;
  description: string;
}

interface Props {
  chargeFormItem: ChargeFormItem;
}

/**
 * The choices in the order they are drawn. The values double as button text and as the result
 * handed back, so the default below and comparisons with 阳性 or 阴性 elsewhere must use the same
 * strings.
 */
const results = ["阴性", "阳性"];

/** Asks for the result of a skin test. */
export class AstExecuteDialog extends BaseComponent<Props> {
  /**
   * Preselecting 阴性 lets a new test be confirmed without a tap on a choice. A stored result wins
   * over it.
   */
  private astResult = this.props.chargeFormItem.astResult?.result ?? "阴性";
  /**
   * `??` keeps a stored description even if it is empty. Otherwise the executor's name and today's
   * date are filled in, and a missing employee leaves the name blank.
   */
  private astDescription =
    this.props.chargeFormItem.astResult?.description ??
    `执行人：${userCenter.employee?.name ?? ""}，时间：${new Date().format("yyyy-MM-dd")}`;

  /** Answers nothing when the nurse leaves. */
  static show(chargeFormItem: ChargeFormItem): Promise<AstExecuteDialogResult | undefined> {
    return KIVNavigator.showBottomSheet(<AstExecuteDialog chargeFormItem={chargeFormItem} />);
  }

  private choose(result: string): void {
    // The fields are plain members and not component state, so the new selection needs an explicit
    // render to show up.
    this.astResult = result;
    this.requestRender();
  }

  /**
   * A stored result may be an empty string, which `??` lets through; then the sheet stays open
   * until a choice is tapped.
   */
  private confirm(): void {
    // without a result there is nothing to store
    if (!this.astResult) return;
    KIVNavigator.pop({ result: this.astResult, description: this.astDescription } satisfies AstExecuteDialogResult);
  }

  override render(): ReactNode {
    const { displayName, goodsInfo } = this.props.chargeFormItem;
    return (
      <View style={{ backgroundColor: Colors.white, ...KIVStyles.dialogBaseTopRadius }}>
        {BottomSheetHelper.createTitleBar("皮试", true)}
        <View
          style={{
            ...KIVStyles.rowAlignCenter,
            ...KIVStyles.bottomLine,
            ...KIVStyles.listHorizontalMargin,
            gap: Sizes.dp4,
            height: Sizes.dp52,
            marginBottom: Sizes.dp16,
          }}
        >
          <KivText style={[TextStyles.t16NT1, { flexShrink: 1 }]} numberOfLines={1}>
            {displayName}
          </KivText>
          <KivText style={TextStyles.t14NT3}>{goodsInfo?.packageSpec}</KivText>
        </View>
        <ExecuteListItemView title="皮试结果">
          <GridView crossAxisCount={2} crossAxisSpacing={Sizes.dp8}>
            {results.map((value) => (
              <AstOptionButton
                key={value}
                value={value}
                select={value === this.astResult}
                onChanged={(chosen) => this.choose(chosen)}
              />
            ))}
          </GridView>
        </ExecuteListItemView>
        <ExecuteListItemView title="备注">
          <View style={{ padding: Sizes.dp12, borderRadius: Sizes.dp4, backgroundColor: Colors.bg1 }}>
            <KivTextInput
              multiline
              selectTextOnFocus={false}
              defaultValue={this.astDescription}
              onChangeText={(text) => {
                // No render is needed, because the input keeps its own text and `defaultValue`
                // just sets the start. The field holds the latest text for `confirm`.
                this.astDescription = text;
              }}
            />
          </View>
        </ExecuteListItemView>
        {BottomSheetHelper.createBottomBar({ onClick: () => this.confirm() })}
        <SafeAreaBottomView />
      </View>
    );
  }
}

interface OptionProps {
  select: boolean;
  value: string;
  onChanged: (value: string) => void;
}

/**
 * Holds no state of its own: `select` decides the colours, and a tap reports the value to the
 * dialog, which renders again.
 */
const AstOptionButton = ({ select, value, onChanged }: OptionProps): ReactNode => (
  <KivView
    style={{
      ...KIVStyles.centerChild,
      height: Sizes.dp44,
      borderRadius: Sizes.dp4,
      borderWidth: Sizes.dp1,
      borderColor: select ? Colors.theme2 : Colors.bg1,
      backgroundColor: select ? Colors.theme2Mask8 : Colors.bg1,
    }}
    onClick={() => onChanged(value)}
  >
    <KivText style={select ? TextStyles.t16NM : TextStyles.t16NT1}>{value}</KivText>
  </KivView>
);
