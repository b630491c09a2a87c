import type { ReactNode } from "react";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { TextStyles } from "@/theme/text-styles";

interface Props {
  /** the initial value */
  isEnableSignature?: boolean | undefined;
  onClick?: ((isEnableSignature: boolean) => void) | undefined;
}

/** A check box for signing a step electronically. */
export const ElectronicSignatureCheckView = ({ isEnableSignature, onClick }: Props): ReactNode => (
  <KivCheckbox text="使用电子签名" textStyle={TextStyles.t14NT2} check={isEnableSignature} onChange={onClick} />
);
