import {
  type CSSProperties,
  type FormEvent,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useState,
} from "react";
import { cssColor } from "../color";
import { elementProps } from "../element";
import type { TextInputProps } from "../face";
import { TextField } from "./text-input-field";
import "./text-input.css";

const inputModes = {
  default: undefined,
  password: undefined,
  numeric: "decimal",
  "phone-pad": "tel",
  email: "email",
  search: "search",
} as const;

/** Otherwise the views around the input would get the tap too, and a page closes the keyboard when it is tapped. */
const keepTap = (event: MouseEvent) => event.stopPropagation();

const keepPage = (event: FormEvent) => event.preventDefault();

export function TextInput(props: TextInputProps): ReactNode {
  const { defaultValue = "", keyboardType = "default", editable = true, customKeyboard = false, multiline } = props;
  const [field] = useState(() => new TextField(defaultValue));
  const form = useId();
  field.props = props;

  useImperativeHandle(props.ref, () => field, [field]);
  useLayoutEffect(() => () => field.leave(), [field]);
  useLayoutEffect(() => field.defaultValueChanged(defaultValue), [field, defaultValue]);
  useLayoutEffect(() => {
    if (!editable) field.blur();
  }, [field, editable]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the field reads the new kind itself
  useLayoutEffect(() => field.keyboardChanged(), [field, customKeyboard]);
  useLayoutEffect(() => field.reportContentSize());
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, and after every ref of the client is filled
  useEffect(() => {
    if (props.autoFocus) field.focusAtEnd();
  }, [field]);

  const { style, ...element } = elementProps({ ...props, ref: field.attach }, "host-input");
  const dom = {
    ...element,
    form,
    style: {
      ...style,
      ...(props.textAlign && { textAlign: props.textAlign }),
      ...(props.placeholderTextColor && { "--placeholder": cssColor(props.placeholderTextColor as string | number) }),
    } as CSSProperties,
    defaultValue: field.initialText,
    placeholder: props.placeholder,
    maxLength: props.maxLength,
    readOnly: !editable,
    tabIndex: editable ? undefined : -1,
    inputMode: customKeyboard ? "none" : inputModes[keyboardType],
    enterKeyHint: props.returnKeyType,
    autoComplete: "off",
    autoCapitalize: "off",
    spellCheck: false,
    onClick: keepTap,
    onInput: field.onInput,
    onCompositionStart: field.onCompositionStart,
    onCompositionEnd: field.onCompositionEnd,
    onFocus: field.onFocus,
    onBlur: field.onBlur,
    onMouseUp: field.onMouseUp,
    onSelect: field.onSelect,
    onKeyDown: field.onKeyDown,
  } as const;
  return (
    <>
      {multiline ? (
        <textarea {...dom} rows={props.numberOfLines} />
      ) : (
        <input {...dom} type={keyboardType === "password" ? "password" : "text"} />
      )}
      {/* A form of its own for each input: with every key, browsers search all fields of the same form for something to
          fill in. */}
      <form id={form} hidden onSubmit={keepPage} />
    </>
  );
}
