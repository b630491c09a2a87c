/*
 * Provides the buttons for testing and executing an ordered item. Both take the bloc from the
 * context, choose their look from the item or its props, and pass a tap on to the bloc, which
 * decides what happens. They share `RowButton` for size and tap area.
 */
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { useExecuteBloc } from "./execute-context";
import { needsSkinTest } from "./execute-rules";

interface ButtonProps {
  text: string;
  color: string;
  backgroundColor: string;
  /** the name of the item, for tests and screen readers */
  label: string;
  onClick: () => void;
}

/**
 * The outer view is 44 high to give a larger tap area around the 32 high button. Its margins of -6
 * above and below take back 12, so it adds just 32 to the height of the row.
 */
const RowButton = ({ text, color, backgroundColor, label, onClick }: ButtonProps): ReactNode => (
  <KivView
    airTestKey={label}
    style={{ ...KIVStyles.centerChild, height: Sizes.dp44, marginVertical: -Sizes.dp6 }}
    onClick={onClick}
  >
    <KivView
      style={{
        ...KIVStyles.centerChild,
        width: Sizes.dp60,
        height: Sizes.dp32,
        borderRadius: Sizes.dp4,
        backgroundColor,
      }}
    >
      <KivText style={TextStyles.t14NM.copyWith({ color })} numberOfLines={1}>
        {text}
      </KivText>
    </KivView>
  </KivView>
);

/** The button for a medicine's skin test, or the test's result. */
export function AstItemView({ formItem }: { formItem: ChargeFormItem }): ReactNode {
  const bloc = useExecuteBloc();
  // The hook comes before this return, since hooks must run in the same order at each render.
  if (bloc.currentState.isCross || !needsSkinTest(formItem)) return null;
  const result = formItem.astResult?.result;
  // A positive result is red and a negative one in the theme colour, both on white. With no result
  // yet, the button reads 皮试 on a tinted ground.
  const isPositive = result === "阳性";
  return (
    <RowButton
      text={isPositive ? "阳性(+)" : result === "阴性" ? "阴性(-)" : "皮试"}
      color={isPositive ? Colors.red : Colors.theme2}
      backgroundColor={result ? Colors.white : Colors.theme2Mask8}
      label={`皮试${formItem.displayName}`}
      onClick={() => bloc.requestExecuteAst(formItem)}
    />
  );
}

interface ItemExecutableButtonProps {
  formItem: ChargeFormItem;
  isExecutable: boolean;
}

/** The button for executing an item. If it is grey, a tap tells why. */
export function ItemExecutableButton({ formItem, isExecutable }: ItemExecutableButtonProps): ReactNode {
  const bloc = useExecuteBloc();
  return (
    <RowButton
      text="执行"
      color={isExecutable ? Colors.theme2 : Colors.T3}
      backgroundColor={isExecutable ? Colors.theme2Mask8 : Colors.bg1}
      label={`执行${formItem.displayName}`}
      onClick={() => bloc.requestExecute(formItem)}
    />
  );
}
