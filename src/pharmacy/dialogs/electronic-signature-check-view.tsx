import type { ReactNode } from "react";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { TextStyles } from "@/theme/text-styles";

interface Props {
  /** at first */
  isEnableSignature?: boolean | undefined;
  onClick?: ((isEnableSignature: boolean) => void) | undefined;
}

/** Whether the pharmacist signs a step electronically. */
export const ElectronicSignatureCheckView = ({ isEnableSignature, onClick }: Props): ReactNode => (
  <KivCheckbox text="使用电子签名" textStyle={TextStyles.t14NT2} check={isEnableSignature} onChange={onClick} />
);
