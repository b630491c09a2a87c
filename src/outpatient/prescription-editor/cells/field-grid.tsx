import type { ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { CustomInput, type CustomInputProps } from "@/base-ui/text-input/custom-input";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { delayed } from "@/common-base-module/async";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A box of a line that is filled in. */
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
  /** shown while the box is empty */
  name: string;
  value: string;
  /** before the value, where that alone doesn't say what it is */
  prefix?: string;
  /** The guided entry passes it over. */
  optional?: boolean;
  /** the field that follows once this one holds something, be it filled already */
  next?: string;
}

interface Props {
  fields: LineField[];
  columns: number;
  /** All fields that must be are filled. */
  onComplete?: () => void;
}

/** The boxes of a line. Whoever fills one in is led to the next that is still empty. */
export class FieldGrid extends BaseComponent<Props> {
  private readonly inputRefMap = new Map<string, CustomInput>();
  /** its box was empty when the doctor came to it */
  private filledIn: string | undefined;

  /** Begins the guided entry. What is complete already keeps the focus where it is. */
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

  private readonly goOn = async ({ name, next: following }: Pick<LineField, "name" | "next">): Promise<void> => {
    // the next keyboard can only come once the last one has gone
    await firstValueFrom(delayed(100));
    const hasLeft = focusedInput.current !== undefined || !this.inputRefMap.has(name);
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
            startView={prefix && field.value ? () => <KivText style={TextStyles.t14NT3}>{prefix}</KivText> : undefined}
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
