/*
 * Shows text inputs in their states: search bars, boxes in a settings row, and bare inputs in a
 * grey field. Box wraps a CustomInput in a row with a title, so a sample only names the props that
 * make it different. The values are fixed and no change handler is passed, so this code doesn't
 * record what is typed. Keyboards and formatters are handed to the inputs as objects or functions.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AlphabetKeyboardBuilder } from "@/base-ui/keyboards/alphabet-keyboard";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { CustomInput, type CustomInputProps } from "@/base-ui/text-input/custom-input";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { ToggleSystemKeyboardPanel } from "@/base-ui/text-input/panels";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PageGround, Sample } from "./sample";

/**
 * Takes title, note and width for the row and passes all other props on to the input. They are
 * spread after style, so a style among them would replace the width instead of adding to it. The
 * note stands to the left of the input, and both are pushed to the right end of the row.
 */
const Box = ({ title, note, width = Sizes.dp112, ...input }: BoxProps): ReactNode => (
  <ListSettingItem
    title={title}
    bottomLine
    contentStyle={{ ...KIVStyles.rowAlignCenter, justifyContent: "flex-end", gap: Sizes.dp12, paddingVertical: 0 }}
    contentBuilder={() => (
      <>
        {note}
        <CustomInput style={{ width }} {...input} />
      </>
    )}
  />
);
/**
 * Accepts whatever CustomInput accepts, so a new prop there can be used in a sample without a
 * change to Box.
 */
type BoxProps = CustomInputProps & { title: string; note?: ReactNode; width?: number };

/**
 * One element that both search bars use as their right part. It takes no props and holds no
 * handler, so it can be shared.
 */
const filter = (
  <KivView airTestKey="筛选" style={{ ...KIVStyles.centerChild, width: Sizes.dp52, height: Sizes.dp44 }}>
    <IconFontView name="filter" color={Colors.black} />
  </KivView>
);

/**
 * The common part of the two grey fields. It is spread first in each, and the corner radius and
 * background are added there.
 */
const field = { ...KIVStyles.rowAlignCenter, flex: 1, height: Sizes.dp36, paddingHorizontal: Sizes.dp10 };

/**
 * The negative margin widens the search bars by dp16 on both sides, beyond the space the section
 * gets. In the letter sample the panel builder receives the input itself and hands it to the
 * toggle, so the toggle acts on that very input.
 */
export const InputsSection = (): ReactNode => (
  <>
    <View style={{ marginHorizontal: -Sizes.dp16 }}>
      <AppSearchBar
        placeholder="药名、拼音首字母"
        showBackIcon={false}
        qrScanGenerator={async (code) => code}
        rightPart={filter}
      />
      <AppSearchBar defaultValue="amx" showBackIcon={false} rightPart={filter} bottomLine={false} />
    </View>
    <PageGround>
      <Box title="空" value="" />
      <Box title="数字键盘" value="18.60" customKeyboardBuilder={new NumberKeyboardBuilder({})} />
      <Box title="带单位" value="8" unit="盒" unitList={["盒", "片"]} />
      <Box title="要留意" value="8" warring note={<KivText style={TextStyles.t14NY1}>库存只有6盒</KivText>} />
      <Box title="有错" value="9.00" error note={<KivText style={TextStyles.t14NR2}>不能低于进价</KivText>} />
      <Box title="只读" value="18.60" disable />
    </PageGround>
    <Sample label="两位小数">
      <View style={{ ...field, borderRadius: Sizes.dp4, backgroundColor: Colors.whiteSmoke }}>
        <KivTextInput
          placeholder="0.00"
          keyboardType="numeric"
          formatter={PrecisionLimitFormatter(2)}
          style={{ flex: 1 }}
        />
      </View>
    </Sample>
    <Sample label="字母键盘">
      <View style={{ ...field, borderRadius: Sizes.dp4, backgroundColor: Colors.whiteSmoke }}>
        <KivTextInput
          placeholder="拼音首字母"
          customKeyboardBuilder={new AlphabetKeyboardBuilder()}
          customPanelBuilder={(input) => <ToggleSystemKeyboardPanel textInput={input} />}
          style={{ flex: 1 }}
        />
      </View>
    </Sample>
  </>
);
