import { View } from "@host";
import { Fragment, isValidElement, type ReactNode, type Ref } from "react";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { KivTextInput, type KivTextInputProps } from "@/base-ui/text-input/kiv-text-input";
import { DividerLine } from "@/base-ui/views/dividers";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A row that can only be read; no row if there is no value. */
export const readRow = (title: string, value: string | undefined): ReactNode =>
  value && <ListSettingItem key={title} title={title} content={value} />;

/** A row that can't be changed on a form whose other rows can. */
export const lockedRow = (title: string, value: string | undefined): ReactNode =>
  value && <ListSettingItem key={title} title={title} content={value} contentTextStyle={TextStyles.t16NT3} />;

/** A row whose value is chosen on another page or sheet. */
export const choiceRow = (title: string, value: string | undefined, onClick: () => void): ReactNode => (
  <ListSettingItem
    key={title}
    title={title}
    content={value}
    contentHint="请选择"
    itemStyle={ListSettingItemStyle.expandIcon}
    onClick={onClick}
  />
);

export interface TextRowOptions
  extends Pick<KivTextInputProps, "maxLength" | "keyboardType" | "formatter" | "multiline" | "autoFocus" | "onBlur"> {
  placeholder?: string;
  required?: boolean;
  error?: string | undefined;
  /** shown after the input */
  end?: ReactNode;
  inputRef?: Ref<KivTextInput>;
}

/** A row with a text input. A scroll view can scroll to it by its title. */
export function textRow(
  title: string,
  value: string | undefined,
  onChange: (text: string) => void,
  { placeholder = "请输入", required, error, end, inputRef, ...input }: TextRowOptions = {},
): ReactNode {
  return (
    <ListSettingItem
      key={title}
      title={title}
      starTitle={required}
      scrollName={title}
      showErrorBorder={!!error}
      contentStyle={{ paddingVertical: error ? Sizes.dp4 : 0 }}
      contentBuilder={() => (
        <>
          <KivTextInput
            {...input}
            ref={inputRef}
            value={value ?? ""}
            placeholder={placeholder}
            enableDefaultToolBar={input.multiline}
            syncTextOnBlur
            onChangeText={onChange}
            style={input.multiline ? { paddingVertical: Sizes.dp13 } : { height: error ? Sizes.dp22 : Sizes.dp48 }}
          />
          {error && <KivText style={TextStyles.t12NR2}>{error}</KivText>}
        </>
      )}
      endIcon={end ? () => end : undefined}
    />
  );
}

/** Rows from edge to edge with lines between them. */
export function RowGroup({ title, rows }: { title?: string; rows: ReactNode[] }): ReactNode {
  const shown = rows.filter(isValidElement);
  if (shown.length === 0) return null;
  return (
    <>
      {title && (
        <KivText
          style={[
            TextStyles.subTitleStyle2,
            { ...KIVStyles.listHorizontalMargin, marginTop: Sizes.dp12, marginBottom: Sizes.dp6 },
          ]}
        >
          {title}
        </KivText>
      )}
      <View style={{ backgroundColor: Colors.white }}>
        {shown.map((row, index) => (
          <Fragment key={row.key}>
            {index > 0 && <DividerLine style={{ marginLeft: Sizes.listHorizontalMargin }} />}
            {row}
          </Fragment>
        ))}
      </View>
    </>
  );
}
