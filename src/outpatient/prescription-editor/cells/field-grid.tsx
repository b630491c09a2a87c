import { View } from "@host";
import type { ContextType, ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { CustomInput, type CustomInputProps } from "@/base-ui/text-input/custom-input";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { GridView } from "@/base-ui/views/grid-view";
import { KeyboardConcerns } from "@/base-ui/views/keyboard-listener-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { delayed } from "@/common-base-module/async";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** One field of a line. */
export interface LineField
  extends Pick<
    CustomInputProps,
    | "type"
    | "unit"
    | "showsEmptyUnit"
    | "customKeyboardBuilder"
    | "customPanelBuilder"
    | "formatter"
    | "selectTextOnFocus"
    | "onFocus"
    | "onChange"
  > {
  /** shown while the field is empty */
  name: string;
  value: string;
  /** shown before the value, where the value alone isn't clear */
  prefix?: string;
  /** The guided entry skips this field. */
  optional?: boolean;
  /** the field that comes after this one, even if it is filled already */
  next?: string;
}

interface Props {
  fields: LineField[];
  columns: number;
  /** Called when all required fields are filled. */
  onComplete?: () => void;
}

/** Gives way to the digits where there isn't enough room for both: it wraps to a second line, which is hidden. */
function Prefix({ text }: { text: string }): ReactNode {
  return (
    <View style={{ flexDirection: "row", flexWrap: "wrap", flexShrink: 1, height: Sizes.dp20, overflow: "hidden" }}>
      <View style={{ width: 1, height: Sizes.dp20 }} />
      <KivText style={TextStyles.t14NT3.copyWith({ lineHeight: Sizes.dp20 })}>{text}</KivText>
    </View>
  );
}

/** The fields of a line. After one is filled in, the next empty one gets the focus. */
export class FieldGrid extends BaseComponent<Props> {
  static override contextType = KeyboardConcerns;
  declare context: ContextType<typeof KeyboardConcerns>;
  private readonly inputRefMap = new Map<string, CustomInput>();
  /** the field that was empty when it got the focus */
  private filledIn: string | undefined;

  /** Begins the guided entry. If nothing is empty, the focus doesn't move. */
  validInput(): void {
    const empty = this.emptyAfter(-1);
    if (empty) this.focus(empty.name);
  }

  focus(name: string): void {
    this.inputRefMap.get(name)?._textInput?.focus();
  }

  private emptyAfter(index: number): LineField | undefined {
    return this.props.fields.slice(index + 1).find(({ value, optional }) => !value && !optional);
  }

  /** Goes to the next empty field after this one was filled in. */
  readonly goOn = async ({ name, next: following }: Pick<LineField, "name" | "next">): Promise<void> => {
    // the next keyboard can only come once the last one has gone
    await firstValueFrom(delayed(100));
    // the tap that ended the entry may have opened a dialog or another page
    const hasLeft = !this.context || focusedInput.current !== undefined || !this.inputRefMap.has(name);
    if (hasLeft) return;
    if (following) return this.focus(following);
    const next = this.emptyAfter(this.props.fields.findIndex((field) => field.name === name));
    if (next) this.focus(next.name);
    else this.props.onComplete?.();
  };

  override render(): ReactNode {
    const { fields, columns } = this.props;
    return (
      <GridView
        crossAxisCount={columns}
        itemHeight={Sizes.dp36}
        crossAxisSpacing={Sizes.dp8}
        mainAxisSpacing={Sizes.dp8}
      >
        {fields.map(({ name, prefix, optional, next, onFocus, ...field }) => (
          <CustomInput
            key={name}
            {...field}
            ref={(input) => {
              if (input) this.inputRefMap.set(name, input);
              else this.inputRefMap.delete(name);
            }}
            placeholder={name}
            style={{ width: "100%" }}
            startView={prefix && field.value ? () => <Prefix text={prefix} /> : undefined}
            onFocus={() => {
              this.filledIn = field.value || optional ? undefined : name;
              onFocus?.();
            }}
            onBlur={(text) => {
              if (text && (next || this.filledIn === name)) void this.goOn({ name, next });
            }}
          />
        ))}
      </GridView>
    );
  }
}
