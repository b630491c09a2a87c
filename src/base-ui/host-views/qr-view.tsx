/*
 * Draws the content as a QR code with the host's view, in black unless a colour is given.
 */
import { type ElementProps, QRCode } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";

export interface QRViewProps extends ElementProps {
  content: string;
  color?: string | undefined;
}

export const QRView = ({ color = Colors.black, ...rest }: QRViewProps): ReactNode => <QRCode {...rest} color={color} />;
